/*
 * Shows one boat's values and manoeuvres in a panel beside the clip that plays. The owner places
 * it with `show` and then calls `tick` each frame, which rewrites the content at most every 250
 * ms. Each write settles on a boat, then hands its readings to one part and its manoeuvres to
 * another, taken from the debrief or else from the replay. Whatever changes the content from
 * outside sets `due` to 0, so that the next frame writes without waiting.
 */
import './stats.css';

import { make, setText } from '#base/elements';
import type { Units } from '#base/units';
import type { Api } from '#session/api';
import type { PlaybackClock } from '#session/types';
import { t } from '#texts/lang';
import { mainBoat } from '../clips/inview';
import type { Rect } from '../player/layout/split';
import { label } from '../player/panel/icon';
import type { PlayableClip, VideoPage } from '../types';
import { boatBeside, boatsOf } from './boats';
import { Debrief } from './debrief';
import type { ClipManoeuvre } from './manoeuvres';
import { Moves } from './moves';
import { type BoatReadings, Readings } from './readings';

export interface StatsOptions {
  api: Pick<Api, 'json'>;
  page: Pick<VideoPage, 'nameOf' | 'roster'>;
  clock: PlaybackClock;
  units(): Units;
  /** The viewer's boat. */
  mine(): string | null;
  /** Whether the boat has any position in the session. */
  hasData(boat: string): boolean;
  readings(boat: string): BoatReadings;
  /** As the replay itself finds them, in time order. */
  manoeuvres(boat: string): readonly ClipManoeuvre[];
  jump(t: number): void;
  /** The viewer would rather see more of the map. */
  hide(): void;
}

const EVERY_MS = 250;
/** Below these heights there is less in it, px. */
const TIGHT = 210;
/**
 * A panel under this height is under TIGHT as well, so it carries both classes: 160 px is tight
 * and tiny, 190 px only tight.
 */
const TINY = 170;

/** One boat's numbers at the playhead and its manoeuvres, beside the clip that plays. */
export class StatsPanel {
  private clip: PlayableClip | null = null;
  /** The viewer's choice, for one clip. */
  private picked: { boat: string; clip: string } | null = null;
  /**
   * Frame time before which `tick` writes nothing; 0 makes the next frame write.
   */
  private due = 0;
  private readonly debrief: Debrief;

  private readonly previous = button('‹', () => this.step(-1));
  private readonly next = button('›', () => this.step(1));
  private readonly name = make('b');
  private readonly who = make('span');
  private readonly fold: HTMLButtonElement;
  private readonly readings = new Readings();
  private readonly moves: Moves;
  private readonly element = make('section', { id: 'vstats', role: 'region', hidden: true });

  constructor(private readonly options: StatsOptions) {
    this.debrief = new Debrief(options.api);
    this.moves = new Moves(options.jump);
    this.fold = button('▾', options.hide);
    this.fold.className = 'fold';
    this.element.append(
      make('header', {}, this.previous, this.name, this.next, this.who, this.fold),
      make('div', { className: 'body' }, this.readings.element, this.moves.line, this.moves.list),
    );
    document.body.append(this.element);
    // Sets the first labels too, so it has to run after `fold` is assigned.
    this.relang();
  }

  /** `isStrip`: a low one across the window, between video and map. */
  show({ left, top, width, height }: Rect, isStrip: boolean): void {
    const { element } = this;
    Object.assign(element.style, {
      left: `${left}px`,
      top: `${top}px`,
      width: `${width}px`,
      height: `${height}px`,
    });
    element.classList.toggle('strip', isStrip);
    // A strip is low by design, so its height never makes it tight or tiny.
    element.classList.toggle('tight', !isStrip && height < TIGHT);
    element.classList.toggle('tiny', !isStrip && height < TINY);
    element.hidden = false;
    this.due = 0;
    // Asked for at every showing, but `Debrief` sends only the first request; a panel that is
    // never shown requests nothing.
    void this.debrief.load();
  }

  hide(): void {
    this.element.hidden = true;
  }

  /** Once a frame, with the clip in the player. */
  tick(clip: PlayableClip | null, now: number): void {
    if (clip?.id !== this.clip?.id) this.due = 0;
    // Kept up to date even while the panel is hidden, so that after `show` the boat is chosen for
    // the clip now in the player.
    this.clip = clip;
    if (!clip || this.element.hidden || now < this.due) return;
    this.due = now + EVERY_MS;
    this.write(clip);
  }

  /** The viewer picked a boat on the page. */
  pick(boat: string): void {
    if (!this.clip || this.element.hidden) return;
    this.picked = { boat, clip: this.clip.id };
    this.due = 0;
  }

  relang(): void {
    this.element.ariaLabel = t('Stats');
    label(this.fold, t('Hide the stats: the map shows here (I)'));
    label(this.previous, t('Previous boat'));
    label(this.next, t('Next boat'));
    this.due = 0;
  }

  private step(direction: 1 | -1): void {
    const boat = this.clip && this.boatFor(this.clip);
    const other = boat && boatBeside(this.boatsFor(this.clip!, boat), boat, direction);
    if (other) this.pick(other);
  }

  /**
   * A boat picked for this clip wins, then the clip's main boat at the playhead, then the viewer's
   * own; null if there is none of these. A pick is dropped as soon as another clip is asked about,
   * so returning to the earlier clip doesn't bring it back.
   */
  private boatFor(clip: PlayableClip): string | null {
    const { page, clock, mine } = this.options;
    if (this.picked?.clip !== clip.id) this.picked = null;
    if (this.picked) return this.picked.boat;
    const roleOf = (boat: string) => page.roster().find(({ id }) => id === boat)?.role;
    // Spans in a clip count seconds from its start, so the clock is converted: 12,500 ms after
    // `t0_ms` becomes 12.5.
    return mainBoat(clip, (clock.t - clip.t0_ms) / 1000, roleOf) ?? mine();
  }

  /** Those to step through: the clip's, and the one on show. */
  private boatsFor(clip: PlayableClip, shown: string): string[] {
    const boats = boatsOf(clip);
    // The viewer's own boat or a picked one may not be in the clip. Without a place in the list,
    // stepping from it would always land on one of the list's ends.
    return boats.includes(shown) ? boats : [...boats, shown];
  }

  private write(clip: PlayableClip): void {
    const { page, clock, units, readings } = this.options;
    const boat = this.boatFor(clip);
    if (!boat) return;
    const name = page.nameOf(boat);
    setText(this.name, name);
    if (this.name.title !== name) this.name.title = name;
    setText(this.who, whoIs(boat, clip));
    this.previous.hidden = this.next.hidden = this.boatsFor(clip, boat).length < 2;
    this.readings.write(readings(boat), units());
    this.moves.write(this.found(boat), clip, clock.t, units());
  }

  /**
   * Until the debrief has arrived, or where it lacks this boat, the replay's own manoeuvres stand
   * in; a later write switches over by itself. The debrief keeps no boat with an empty list, so
   * `told` holds at least one manoeuvre whenever it is set.
   */
  private found(boat: string) {
    const { hasData, manoeuvres } = this.options;
    const { debrief } = this;
    const told = debrief.of(boat);
    const none = debrief.isLoading ? t('Looking for the debrief…') : t('No tack or gybe in this clip');
    return {
      all: told ?? manoeuvres(boat),
      isDebrief: !!told,
      none: hasData(boat) ? none : t('no positions in this session'),
    };
  }
}

function whoIs(boat: string, clip: PlayableClip): string {
  if (boat === clip.boat) return t('filmed this clip');
  // Any span in the clip counts, whether or not the playhead is inside it.
  return clip.in_view.some((span) => span.boat === boat) ? t('in view') : '';
}

function button(text: string, onclick: () => void): HTMLButtonElement {
  return make('button', { type: 'button', textContent: text, onclick });
}
