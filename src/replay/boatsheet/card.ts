/*
 * Shows one boat's details, filled in at three depths. `show` picks the boat and fetches the rows
 * of other components, `render` writes what depends on the roster, the rights and the language,
 * and `update` writes what changes with the playhead. Each depth ends by calling the next, so a
 * caller need only start at the one that fits what has changed. The current boat is shared through
 * `info`, which is null while the card is hidden.
 */
import './card/card.css';

import { Cells, MISSING } from '#base/cells';
import { make, setPictured, setText } from '#base/elements';
import { Accuracy } from '#session/accuracy';
import type { RosterEntry } from '#session/types';
import { t } from '#texts/lang';
import { setMyBoat } from '../boats/myboat';
import type { ReplayPage } from '../page';
import { accuracyCell } from './card/accuracy';
import { BoatCuts } from './card/cuts';
import { BoatName } from './card/name';
import { PhoneReport } from './card/phone';
import { BoatType } from './card/type';
import { valuesOf } from './card/values';
import { doing, isFixed, poseOf } from './facts';

/** All about one boat at the playhead. Its elements stay for the page's life and tell of one boat after the other. */
export class BoatCard {
  readonly element = make('article', { className: 'boatcard', hidden: true });
  /**
   * Null means that no boat is on show; `render`, `update` and the button handlers then do
   * nothing.
   */
  private info: RosterEntry | null = null;
  private readonly back = make('button', { type: 'button', className: 'chip' });
  private readonly ride = make('button', { type: 'button', className: 'chip ride' });
  private readonly whose = make('span');
  private readonly dot = make('i', { className: 'dot' });
  private readonly name: BoatName;
  private readonly sail = make('span');
  private readonly type: BoatType;
  private readonly activity = make('span');
  private readonly cells = new Cells();
  private readonly accuracy: Accuracy;
  private readonly photos = make('p', { className: 'photos' });
  /** What other parts of the page know of the boat. */
  private readonly more = make('div');
  private readonly cuts: BoatCuts;
  private readonly hideForAll = make('button', { type: 'button', className: 'chip' });
  private readonly phone = new PhoneReport();

  constructor(
    private readonly page: ReplayPage,
    onBack: () => void,
  ) {
    this.name = new BoatName(page);
    this.type = new BoatType(page);
    this.cuts = new BoatCuts(page);
    this.accuracy = new Accuracy(page.api);
    this.back.onclick = onBack;
    // The handlers read `info` at the click and not when they are set, because the same buttons
    // serve one boat after the other.
    this.ride.onclick = () => this.info && setMyBoat(page, this.info.id);
    // Without `page.editing` the click does nothing.
    this.hideForAll.onclick = () => this.info && void page.editing?.hideBoat(this.info.id);
    const about = make(
      'p',
      { className: 'about' },
      this.sail,
      this.type.text,
      this.type.button,
      this.activity,
    );
    this.element.append(
      make('nav', {}, this.back, this.ride, this.whose),
      make('header', {}, this.dot, this.name.element, about),
      this.type.choices,
      this.cells.element,
      this.photos,
      this.more,
      this.cuts.element,
      this.hideForAll,
      this.phone.element,
    );
  }

  /** The boat on show. */
  get id(): string | null {
    return this.info?.id ?? null;
  }

  /**
   * An id that is not in the roster leaves the card hidden, with `id` null.
   */
  show(id: string): void {
    // Hiding first closes a name field or type list left open for the boat before, so that it does
    // not stay open for the new one.
    this.hide();
    this.info = this.page.roster.find((info) => info.id === id) ?? null;
    if (!this.info) return;
    this.element.hidden = false;
    this.cells.clear();
    // Fetched only when a boat is chosen; a later `render` leaves these rows in place.
    this.more.replaceChildren(...this.page.components.tell('cardRows', id).flat());
    this.render();
  }

  hide(): void {
    this.info = null;
    this.element.hidden = true;
    this.name.close();
    this.type.close();
  }

  focus(): void {
    this.back.focus({ preventScroll: true });
  }

  /**
   * Can be called at any time, also while the card is hidden. Texts are set here and not in the
   * constructor, so calling it again after a change of language renews them.
   */
  render(): void {
    const { info, page } = this;
    if (!info) return;
    const { id, sail, color, photos } = info;
    const isMine = id === page.my.id;
    const hasData = page.tracks.hasData(id);
    setText(this.back, t('‹ Boats'));
    this.back.ariaLabel = t('Back to the boat list');
    setText(this.ride, t('Ride this boat'));
    // One's own boat, or one without positions, cannot be ridden; the text beside it then gives
    // the reason.
    this.ride.hidden = isMine || !hasData;
    // Being one's own boat comes first: one's own boat without positions reads "your boat" here,
    // and `activityOf` tells of the missing positions.
    setText(this.whose, isMine ? t('your boat') : t('no positions in this session'));
    // Exactly one of the button and the text is visible.
    this.whose.hidden = !this.ride.hidden;
    this.dot.style.background = color;
    this.name.render(info);
    setText(this.sail, sail && t('sail {n}', { n: sail }));
    this.type.render(info);
    this.photos.hidden = photos === 0;
    setPictured(this.photos, photosLine(photos, isMine));
    this.cuts.render(info);
    // Offered only to editors, and not for a boat that `isFixed` accepts.
    this.hideForAll.hidden = !page.editing?.rights || isFixed(info);
    setText(this.hideForAll, t('Hide this boat for everyone'));
    this.phone.render(info.phone);
    this.update();
  }

  /** The values follow the playhead. */
  update(): void {
    const { info, page } = this;
    if (!info) return;
    setText(this.activity, this.activityOf(info));
    const hasData = page.tracks.hasData(info.id);
    // With data this may be null while the accuracy is still on its way, and null is handed to
    // `cells.write` as it is. Without data no accuracy is asked for.
    const position = hasData
      ? accuracyCell(this.accuracy, info.id, page.clock.t)
      : { label: t('position'), value: MISSING };
    this.cells.write([...valuesOf(page, info), position]);
    this.cuts.update();
  }

  /**
   * Tells two gaps apart: a boat with no positions in the whole session, and one that has some but
   * no pose at the playhead.
   */
  private activityOf(info: RosterEntry): string {
    const { page } = this;
    if (!page.tracks.hasData(info.id)) return t('no positions in this session');
    return poseOf(page, info.id) ? doing(page, info) : t('no position now');
  }
}

function photosLine(n: number, isMine: boolean): string {
  return isMine
    ? t('📷 Photos from this boat: {n} — in the strip above the timeline', { n })
    : t('📷 Photos from this boat: {n} — ride it to see them', { n });
}
