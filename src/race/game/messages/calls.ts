import type { Race } from '#race/sim/race';
import { t } from '#texts/strings';
import type { Look } from '../chrome/notes';
import type { Component } from '../component';
import type { Game } from '../game';

interface Call {
  /** Race seconds. */
  at: number;
  text: string;
  look: Look;
  ms: number;
}

const TEN: Call = { at: -10, text: 'm_tenSec', look: 'big', ms: 1800 };
const GO: Call = { at: 0, text: 'm_go', look: 'big good', ms: 1500 };

/** Later than this a call is no use, seconds. */
const LATE_S = 5;

interface Warning {
  text: string;
  ms: number;
  /** Has to be so for this long before it is said, seconds, and is not said again within `everyS`. */
  after: number;
  everyS: number;
  isSo(race: Race): boolean;
}

/** The hike control, and degrees of heel to windward. */
const OVER_HIKE = { hike: 0.5, heel: 10 };
/** Race seconds. A start sequence of a minute begins without this warning. */
const IRONS_FROM = -55;

const WARNINGS: readonly Warning[] = [
  {
    text: 'm_overHike',
    ms: 2500,
    after: 0,
    everyS: 6,
    isSo: ({ assist, input, me: { st } }) =>
      assist === 'sailor' &&
      input.hike > OVER_HIKE.hike &&
      st.capsized <= 0 &&
      st.heel * (st.awa < 0 ? -1 : 1) > OVER_HIKE.heel,
  },
  {
    text: 'm_irons',
    ms: 3500,
    after: 2,
    everyS: 15,
    isSo: ({ t: now, me }) => me.st.irons && now > IRONS_FROM,
  },
];

/** Counts down to the gun, and warns of what slows the boat. */
export function makeCalls(game: Game): Component {
  let calledUntil = Number.NEGATIVE_INFINITY;
  const warners = WARNINGS.map((warning) => warner(warning, game));
  function reset({ t: now }: Race): void {
    // The call of this very moment is still to come.
    calledUntil = now - 1e-3;
    for (const one of warners) one.reset();
  }
  return {
    raceBegins: reset,
    raceReset: reset,
    write(race) {
      if (game.isTeaching || game.paused) return;
      const call = callBetween(calledUntil, race.t, race.seq);
      calledUntil = race.t;
      if (call && race.mode !== 'free' && race.me.p.finished === null) {
        game.say(t(call.text), call.look, call.ms);
      }
      for (const one of warners) one.look(race);
    },
  };
}

/** The last of the calls that came due after one moment and until another. */
export function callBetween(before: number, now: number, seq: number): Call | undefined {
  const first: Call = { at: -seq, text: seq === 60 ? 'm_minute' : 'm_half', look: '', ms: 2500 };
  return [GO, TEN, first].find(({ at }) => before < at && at <= now && now < at + LATE_S);
}

function warner({ text, ms, after, everyS, isSo }: Warning, { say }: Game) {
  let since: number | null = null;
  let saidAt = Number.NEGATIVE_INFINITY;
  return {
    reset() {
      since = null;
      saidAt = Number.NEGATIVE_INFINITY;
    },
    look(race: Race) {
      if (!isSo(race)) {
        since = null;
        return;
      }
      since ??= race.t;
      if (race.t - since < after || race.t - saidAt < everyS) return;
      saidAt = race.t;
      say(t(text), 'rule', ms);
    },
  };
}
