/*
 * Sails a live room's race as a voyage of the game. Once the venue is there, `makeRace` builds the
 * race from the room's plan and wraps it in a `LiveRace` on the relay's line; from then on each
 * frame goes through that wrapper. `makeRace` has to come before `windText`, `sail` and `verdict`,
 * which take `race` for granted, while `isCutOff` answers false until then.
 */
import { Race } from '#race/sim/race';
import type { RoomInfo } from '#race/wire/messages';
import type { World, WorldVenue } from '#race/world/world';
import { ruleText } from '#texts/ruletext';
import { t } from '#texts/strings';
import type { VenueEntry } from '#world/venue/files';
import { chipBtn } from '../chrome/chips';
import type { Frame } from '../component';
import type { Game } from '../game';
import type { Live } from '../relayline/live';
import { NoStart } from '../start/nostart';
import type { Verdict, Voyage } from '../voyage';
import { windSummary } from '../wind/summary';
import { LiveRace } from './liverace';
import { roomRace, todOf } from './plan';
import { verdictOf } from './verdict';

const READY_MS = 1100;

/** The race of a live room. */
export class RoomVoyage implements Voyage {
  readonly kind = 'room';
  /** There once its place is built. */
  race: LiveRace | null = null;
  /**
   * The whole second of the countdown seen last, so that each is announced once and not in every
   * frame.
   */
  private saidS = 0;

  constructor(
    private readonly game: Game,
    private readonly live: Live,
    readonly room: RoomInfo,
  ) {}

  /** In the room's light, whatever the player has chosen for other races. */
  get windText(): string {
    const { windParams, wind } = this.race!.race;
    return windSummary(windParams, wind, todOf(this.room));
  }

  get isCutOff(): boolean {
    return this.race?.isLost ?? false;
  }

  get venue(): VenueEntry {
    const { venues } = this.game;
    const venue = venues.find(this.room.venue);
    // With no rows at all the list of venues did not load; with rows, it lacks the room's venue.
    if (!venue) throw new NoStart(venues.rows.length ? 'liveNoVenue' : 'loadFail');
    return venue;
  }

  shine(world: World): void {
    world.setTimeOfDay(todOf(this.room));
  }

  makeRace({ map, focus }: WorldVenue): Race {
    const { game, live, room } = this;
    const race = new Race({ ...roomRace(room, game.prefs), map, focus, ruleText });
    this.race = new LiveRace(live, race, room);
    // Players may have come or gone while the venue was loading.
    if (live.room) this.race.update(live.room);
    // A line that closed during the loading gave its 'close' when there was no `race` yet to be
    // told, so the loss is made up for here.
    if (live.closed) this.race.lose();
    return race;
  }

  sail(_: Race, { dt }: Frame): void {
    const { game, race } = this;
    race!.sail(dt);
    // Rounded up: 2.3 seconds left are announced as 3, and nothing more is said until 2.0 is
    // reached. At 0, or without a wait, it stays silent.
    const s = Math.ceil(race!.waitS ?? 0);
    if (s > 0 && s !== this.saidS) game.say(t('liveReady', { s }), '', READY_MS);
    this.saidS = s;
  }

  pauseChips(): HTMLElement[] {
    return [chipBtn(t('quit'), false, () => this.game.toMenu())];
  }

  verdict(): Verdict {
    return verdictOf(this.race!);
  }

  drawEnd(card: HTMLElement): void {
    const menu = chipBtn(t('menu'), true, () => this.game.toMenu());
    card.append(menu);
  }
}
