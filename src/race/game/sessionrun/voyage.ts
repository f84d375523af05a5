import { newMe } from '#race/recorded/ownstats';
import { prepareRun, type SessionRun } from '#race/recorded/run';
import { CLASS_IDS } from '#race/sim/classes';
import { Race } from '#race/sim/race';
import { type TimeOfDay, TODS } from '#race/sim/timeofday';
import type { World, WorldVenue } from '#race/world/world';
import { ruleText } from '#texts/ruletext';
import { t } from '#texts/strings';
import { chipBtn } from '../chrome/chips';
import type { Game } from '../game';
import type { OpenedSession, SailChoice } from '../sessionpicker/opened';
import { momentText } from '../sessionpicker/times';
import type { Voyage } from '../voyage';
import { compare, drawComparison } from './comparison';

/** One sail among the boats of a recorded session. */
export class RecordedVoyage implements Voyage {
  readonly kind = 'recorded';
  readonly venue;
  readonly note = t('sessGhostNote');
  readonly choice: Readonly<SailChoice>;
  /** There with the race. */
  run!: SessionRun;
  /** The player's own numbers, since the start or the last jump. */
  me = newMe();
  /** On its way to another moment of the recording. */
  isJumping = false;

  constructor(
    private readonly game: Game,
    readonly session: OpenedSession,
    choice: SailChoice = session.choice,
  ) {
    this.venue = session.data.entry;
    this.choice = { ...choice };
  }

  /** The moment of the recording that is on show, epoch ms. */
  get ms(): number {
    return this.run.t0Ms + this.game.race!.t * 1000;
  }

  get windText(): string {
    return this.run.windText;
  }

  /** The day's own light, unless the address asks for another. */
  shine(world: World, ms = this.firstMoment): void {
    const tod = this.game.address.keys.get('tod') as TimeOfDay;
    if (TODS.includes(tod)) world.setTimeOfDay(tod);
    else world.setSunAt(ms);
  }

  async makeRace({ map, focus }: WorldVenue): Promise<Race> {
    const { game, session, choice } = this;
    const { prefs, address } = game;
    const clsId = CLASS_IDS.find((id) => id === address.keys.get('boat'));
    this.run = await prepareRun(session.data, session.overview, { ...choice, map, clsId });
    const { options } = this.run;
    const { level, assist, rig, sail, nation, hull, accent } = prefs;
    return new Race({
      ...options,
      ...{ level, assist, focus, ruleText },
      rig: options.cls === 'ilca' ? rig : undefined,
      player: { sail, nation, hull, accent },
    });
  }

  clock({ mode }: Race): [main: string, sub: string] | null {
    if (mode !== 'free') return null;
    return [momentText(this.ms, { sec: true }), this.session.data.meta.name];
  }

  pauseChips(): HTMLElement[] {
    const { game } = this;
    return [
      chipBtn(t('sessCompareNow'), false, () => compare(game)),
      chipBtn(t('restart'), false, () => void game.sailAgain()),
      chipBtn(t('quit'), false, () => game.toMenu()),
    ];
  }

  drawEnd(card: HTMLElement): void {
    drawComparison(card, this.game, this);
  }

  again(): Voyage {
    return new RecordedVoyage(this.game, this.session, this.choice);
  }

  private get firstMoment(): number {
    const { choice, session } = this;
    return (choice.race && session.data.setup.gunMs) || choice.at;
  }
}

/** What is sailed, if that is among recorded boats. */
export function recordedVoyage({ voyage }: Game): RecordedVoyage | null {
  return voyage instanceof RecordedVoyage ? voyage : null;
}
