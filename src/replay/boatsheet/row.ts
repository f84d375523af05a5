/*
 * Draws one boat of the list and answers the presses on it. `render` writes what depends on the
 * viewer's choices, names and language, and `update` what depends on the playhead, so a new row
 * needs both before it is complete. Picking a boat and opening its card are passed on through
 * callbacks, while the eye changes the page's hidden set directly and has the page apply it.
 */
import { make, setText } from '#base/elements';
import type { Pose, RosterEntry } from '#session/types';
import { t } from '#texts/lang';
import { heelText } from '../boats/speedtext';
import type { ReplayPage } from '../page';
import { doing, heelOf, isFixed, poseOf } from './facts';

export interface RowPresses {
  pick(id: string): void;
  open(id: string): void;
}

const FLASH_MS = 900;

/** One boat of the list. Its name is the button; by its style it takes taps anywhere in the row. */
export class BoatRow {
  readonly element = make('li', { className: 'boat' });
  private readonly dot = make('i', { className: 'dot' });
  private readonly name = make('button', { type: 'button', className: 'pick' });
  private readonly identity = make('span');
  private readonly status = make('span');
  private readonly speed = make('b');
  private readonly unit = make('span');
  private readonly heel = make('b');
  private readonly way = make('small');
  private readonly opener = make('button', { type: 'button', className: 'more', textContent: '›' });
  private readonly eye = make('button', { type: 'button', className: 'eye' }, make('i'));

  constructor(
    private readonly page: ReplayPage,
    private readonly info: RosterEntry,
    presses: RowPresses,
  ) {
    // The tracks are asked at the press, not when the row is built. A boat without positions is
    // not picked; its row flashes instead.
    this.name.onclick = () => (page.tracks.hasData(info.id) ? presses.pick(info.id) : this.flash());
    this.opener.onclick = () => presses.open(info.id);
    this.eye.onclick = () => this.toggle();
    const about = make('small', { className: 'about' }, this.identity, this.status);
    const numbers = make('span', { className: 'numbers' }, this.speed, this.unit, this.heel, this.way);
    this.element.append(this.dot, this.name, about, numbers, this.opener, this.eye);
  }

  /** What changes with the viewer's choices, the names and the language. */
  render(): void {
    const { info, page } = this;
    const { name, sail, cls, color } = info;
    const isMine = info.id === page.my.id;
    // `isShown` follows the viewer's own choice and decides what the eye says; `isOff` follows the
    // fleet and the recording. A boat without data is therefore off while its eye can still be
    // open.
    const isShown = !this.isTakenOff;
    const isOff = page.fleet.hidden.has(info.id) || !page.tracks.hasData(info.id);
    this.element.classList.toggle('me', isMine);
    this.element.classList.toggle('off', isOff);
    this.dot.style.background = color;
    setText(this.name, name);
    this.name.ariaCurrent = String(isMine);
    // Leaves out an empty part, so that no separator is left dangling beside a lone sail number or
    // class.
    setText(this.identity, [sail, cls].filter(Boolean).join(' · '));
    this.opener.title = t('This boat’s card');
    this.opener.ariaLabel = t('{name}: details', { name });
    setText(this.eye.firstElementChild!, isShown ? '👁' : '🙈');
    this.eye.title = isShown ? t('Hide this boat') : t('Show this boat');
    if (isMine) this.eye.title = t('The boat you are on');
    this.eye.ariaLabel = isShown ? t('Hide {name}', { name }) : t('Show {name}', { name });
    this.eye.ariaPressed = String(isShown);
    // The viewer's own boat cannot be taken off with the eye.
    this.eye.disabled = isMine;
  }

  /** What changes with the playhead. */
  update(): void {
    const { page, info } = this;
    const pose = poseOf(page, info.id);
    setText(this.status, this.statusAt(pose));
    const sails = pose !== null && !isFixed(info);
    const { units } = page;
    const isMoving = sails && pose.sog !== null;
    // Three cases: the speed where it is known, a dash where a sailing boat has a position but no
    // speed, and nothing for marks, stations and boats without a position.
    setText(this.speed, isMoving ? units.speed(pose.sog!) : sails ? '–' : '');
    setText(this.unit, sails ? ` ${units.speedUnit}` : '');
    setText(this.heel, isMoving ? heelText(heelOf(page, info.id, pose), pose.att) : '');
    setText(this.way, sails ? this.wayAt(pose) : '');
  }

  matches(query: string): boolean {
    const { name, sail, id } = this.info;
    // The parts are joined by spaces, so a query may run from one into the next: "ann ger" finds
    // Ann with the sail GER 5.
    return searchKey(`${name} ${sail} ${id}`).includes(query);
  }

  /** When the viewer comes back from the boat's card. */
  focusOpener(): void {
    this.opener.focus();
  }

  private get isTakenOff(): boolean {
    const { hidden, my } = this.page;
    // The own boat does not count as taken off, even if its id is in the viewer's set, which may
    // happen when another boat is made one's own.
    return hidden.byViewer.has(this.info.id) && this.info.id !== my.id;
  }

  private statusAt(pose: Pose | null): string {
    const { page, info } = this;
    // The first reason that holds is the one shown, so a boat that is both hidden by the viewer
    // and left out by the filter reads "hidden".
    if (!page.tracks.hasData(info.id)) return t('no positions in this session');
    if (this.isTakenOff) return t('hidden');
    if (page.hidden.filteredOut.has(info.id)) return t('not in the filter');
    return pose ? doing(page, info) : t('no data now');
  }

  private wayAt({ hdg, cog }: Pose): string {
    const { tracks, clock, units } = this.page;
    const heading = hdg ?? cog;
    const sailed = tracks.distanceAt(this.info.id, clock.t);
    // Compared with null because 0 is a real heading and must read "0°". An unknown part becomes
    // false and is filtered out: 271.6 with no distance gives just "272°".
    return [heading !== null && `${Math.round(heading)}°`, sailed !== null && units.dist(sailed)]
      .filter(Boolean)
      .join(' · ');
  }

  private toggle(): void {
    const { hidden } = this.page;
    const { id } = this.info;
    // `delete` tells whether the id was there, so one call both tests and removes; the id is added
    // only if it was absent.
    if (!hidden.byViewer.delete(id)) hidden.byViewer.add(id);
    hidden.apply();
  }

  private flash(): void {
    this.element.classList.add('nodata-flash');
    setTimeout(() => this.element.classList.remove('nodata-flash'), FLASH_MS);
  }
}

/** Found however it is typed: a phone's keyboard may lack the letters of a name. */
export function searchKey(text: string): string {
  // NFD splits é into e and its accent, and the accent is then removed, so "José" becomes "jose".
  // A letter that does not split, such as ø, stays.
  return text.toLowerCase().normalize('NFD').replace(/\p{M}/gu, '');
}
