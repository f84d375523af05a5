import { readStored, writeStored } from '#base/storage';
import type { Account } from '../account';
import type { RaceEnd } from '../stats/raceevents';
import type { Stats } from '../stats/stats';
import { type Answering, openCard, QUESTIONS } from './card';
import { due, newState, restoreInto } from './rules';

/** Holds "never" or "done" once the survey is over on this device. */
const KEY = 'ventrellorace.survey.v1';

/** Two questions, at most twice, for whoever has sailed a while. The answers go with the statistics and name nobody;
 *  where there are none, nobody is asked. */
export class Survey {
  private readonly state = newState();
  private close: (() => void) | null = null;

  constructor(
    private readonly stats: Stats,
    private readonly account?: Account,
  ) {
    stats.onRaceEnd((end) => this.raceEnded(end));
  }

  /** Goes on from a signed-in player's saved game. */
  restore(saved: unknown): void {
    restoreInto(this.state, saved);
  }

  save(): void {
    if (this.account?.signed) this.account.setSurvey({ ...this.state });
  }

  raceEnded({ how, dur }: Pick<RaceEnd, 'how' | 'dur'>): void {
    if (how === 'finished') this.state.races++;
    this.state.ms += 1000 * dur;
    this.save();
  }

  /** Asks, if it is time to; answers whether it does. */
  maybe(): boolean {
    const { stats, state } = this;
    if (stats.off || !stats.on || this.close || !due(state, isOver())) return false;
    if (state.notNowAt !== null) {
      state.askedAgain = true;
      this.save();
    }
    stats.ev('survey', { a: 'shown', q: QUESTIONS[0]!.q });
    this.close = openCard(this.answering());
    return true;
  }

  /** Takes the card away, answered or not: nobody is asked while sailing. */
  putAway(): void {
    this.close?.();
    this.close = null;
  }

  private answering(): Answering {
    const { stats, state } = this;
    return {
      answered: (q, ans) => stats.ev('survey', { a: 'answered', q, ans }),
      finished: () => this.end('done'),
      notNow: (q) => {
        state.notNowAt = state.races;
        this.save();
        stats.ev('survey', { a: 'notnow', q });
        this.putAway();
      },
      never: (q) => {
        this.end('never');
        stats.ev('survey', { a: 'never', q });
        this.putAway();
      },
      closed: () => this.putAway(),
    };
  }

  private end(flag: 'done' | 'never'): void {
    writeStored(KEY, flag);
    this.state.done = true;
    this.save();
  }
}

function isOver(): boolean {
  const flag = readStored(KEY);
  return flag === 'never' || flag === 'done';
}
