/*
 * Builds the player's elements once, hidden, and then rewrites their texts and states as its owner
 * says. Taps go out through PanelActions, except those on the menu, the form, the size and the
 * stats, which are dealt with here and in the layout. News of the clip comes in through open(),
 * write() and offer(), and through showTrouble() on each frame. The clip last opened is kept for
 * the picture's shape while the film has no size of its own, and for redrawing the whistles in
 * another language.
 */
import { make, setPictured, setText } from '#base/elements';
import type { FreeRoom } from '#base/freeroom';
import { clamp } from '#base/numbers';
import { t } from '#texts/lang';
import type { PlayableClip } from '../types';
import type { Film } from './film';
import { Layout } from './layout';
import type { StatsPlace } from './layout/splitter';
import { Cover, type Trouble } from './panel/cover';
import { type Icon, iconButton, label, setIcon } from './panel/icon';
import { WhistleStrip } from './panel/strip';
import './player.css';

/** What the viewer does with the player's buttons. */
export interface PanelActions {
  close(): void;
  step(direction: 1 | -1): void;
  back(): void;
  /**
   * `t` is a moment of the replay in ms, not a second of the clip: the strip hands over a
   * whistle's `t_ms` as it is.
   */
  jump(t: number): void;
  toggleSound(): void;
  removeSound(): void;
  toggleList(): void;
  divided(): void;
  hasSheetBelow(): boolean;
}

/** Where the player looks for its place. */
export interface PlayerPlacing {
  room: FreeRoom;
  /** Its place in the order, while it floats. */
  order: number;
}

/** What the player says of the clip in it. */
interface PanelTexts {
  /**
   * Empty for a clip without a number; write() then hides the element.
   */
  number: string;
  title: string;
  info: string;
}

/** What can be done with the clip. */
interface PanelMeans {
  hasPrevious: boolean;
  hasNext: boolean;
  hasSound: boolean;
  isLoud: boolean;
  maySilence: boolean;
  hasList: boolean;
}

/** The player's picture is never flatter or taller than this, height by width: other clips get black edges. */
const FLATTEST = 0.4;
const TALLEST = 1.8;
/**
 * Used while neither the film nor the clip gives a size: 720 / 1280 = 0.5625.
 */
const USUAL = { w: 1280, h: 720 };

/** The player's element: head, picture and bar. */
export class PlayerPanel {
  readonly cover = new Cover();
  readonly strip: WhistleStrip;
  readonly layout: Layout;
  /**
   * Stays set after hide(), until the next open() replaces it.
   */
  private clip: PlayableClip | null = null;

  private readonly number = make('b');
  private readonly title = make('span', { className: 'title' });
  private readonly info = make('span', { className: 'info' });
  private readonly list: HTMLButtonElement;
  private readonly more: HTMLButtonElement;
  private readonly mode: HTMLButtonElement;
  private readonly size: HTMLButtonElement;
  private readonly close: HTMLButtonElement;
  private readonly sound: HTMLButtonElement;
  private readonly previous: HTMLButtonElement;
  private readonly next: HTMLButtonElement;
  private readonly stats: HTMLButtonElement;
  private readonly back: HTMLButtonElement;
  private readonly silence: HTMLButtonElement;
  private readonly menu: HTMLElement;
  private readonly root: HTMLElement;

  /**
   * The order matters: the layout takes finished elements, the room's callbacks use the layout,
   * and relang() needs both buttons and layout. Handlers that need `this.menu` or `this.layout`
   * are closures, as those fields are set only further down.
   */
  constructor(
    /** Its element may be another one later. */
    private readonly film: Readonly<Pick<Film, 'element'>>,
    actions: PanelActions,
    stats: StatsPlace,
    { room, order }: PlayerPlacing,
  ) {
    const button = (icon: Icon, act: () => void) => iconButton(icon, act);
    // Some actions are passed on as bare functions, here and to the layout, so they can't rely on
    // `this` being the actions object.
    this.list = button('list', actions.toggleList);
    // fold() takes the state to reach: an open menu has `hidden` false, so this passes true and
    // closes it.
    this.more = button('more', () => this.fold(!this.menu.hidden));
    this.mode = button('float', () => this.toggleMode());
    this.size = button('bigger', () => this.toggleSize());
    this.close = button('close', actions.close);
    this.sound = button('muted', actions.toggleSound);
    this.previous = button('previous', () => actions.step(-1));
    this.next = button('next', () => actions.step(1));
    this.stats = make('button', {
      type: 'button',
      className: 'stats',
      hidden: true,
      onclick: () => this.layout.toggleStats(),
    });
    this.back = make('button', { type: 'button', className: 'back', hidden: true, onclick: actions.back });
    this.silence = make('button', {
      type: 'button',
      onclick: () => {
        this.fold(true);
        actions.removeSound();
      },
    });
    this.strip = new WhistleStrip(actions.jump);

    const head = make('header', {}, this.number, this.title, this.list, this.more);
    head.append(this.mode, this.size, this.close);
    const { cover, strip } = this;
    const picture = make(
      'div',
      { className: 'picture' },
      film.element,
      strip.element,
      cover.element,
      cover.badge,
    );
    const bar = make('footer', {}, this.sound, this.previous, this.next, this.info, this.stats, this.back);
    const corners = {
      nw: make('div', { className: 'corner nw' }),
      se: make('div', { className: 'corner se' }),
    };
    this.menu = make('div', { className: 'menu', hidden: true }, this.silence);
    this.root = make('section', { id: 'vpanel', role: 'dialog', hidden: true });
    this.root.dataset.covers = '';
    this.root.append(head, this.menu, picture, bar, corners.nw, corners.se);
    document.body.append(this.root);
    const { divided, hasSheetBelow } = actions;
    const aspect = () => this.aspect();
    this.layout = new Layout({
      panel: this.root,
      head,
      picture,
      corners,
      aspect,
      changed: () => room.measure(),
      divided,
      hasSheetBelow,
      stats,
    });
    const { layout } = this;
    // The button is set after the division, so that it follows what the new division did with the
    // stats.
    room.divide(() => {
      layout.divide();
      this.stats.hidden = !layout.hasFoldedStats;
    });
    room.follow({
      order,
      // The panel counts as a floating element only while the floater is on; otherwise it gives
      // the room an empty list.
      elements: () => (layout.floater.isOn ? [this.root] : []),
      place: () => layout.floater.apply(),
    });
    this.relang();
  }

  /**
   * Also called for a clip that is already open, after each read of the list; the strip then skips
   * its work if no whistle has changed.
   */
  open(clip: PlayableClip): void {
    this.clip = clip;
    this.root.hidden = false;
    this.strip.show(clip);
  }

  hide(): void {
    // Otherwise the menu would still stand open when the next clip is shown.
    this.fold(true);
    this.root.hidden = true;
  }

  write({ number, title, info }: PanelTexts): void {
    setText(this.number, number);
    this.number.hidden = !number;
    setPictured(this.title, title);
    setText(this.info, info);
  }

  /**
   * The step buttons are only disabled and so keep their places, while sound, menu and list
   * disappear when they have no use.
   */
  offer({ hasPrevious, hasNext, hasSound, isLoud, maySilence, hasList }: PanelMeans): void {
    this.previous.disabled = !hasPrevious;
    this.next.disabled = !hasNext;
    this.sound.hidden = !hasSound;
    this.sound.ariaPressed = String(isLoud);
    setIcon(this.sound, isLoud ? 'loud' : 'muted');
    this.more.hidden = !maySilence;
    // The button that opens the menu has just been hidden, so a menu left open could no longer be
    // closed with it.
    if (!maySilence) this.fold(true);
    this.list.hidden = !hasList;
  }

  /** Called every frame. */
  showTrouble(trouble: Trouble): void {
    // The cover answers false while the trouble is the same, so the lines below run on a change
    // only, not on every frame.
    if (!this.cover.show(trouble)) return;
    // The film's own controls go away while the cover reports a trouble, and return with the empty
    // one.
    this.film.element.controls = !trouble;
    this.back.hidden = trouble !== 'outside';
  }

  relang(): void {
    this.root.ariaLabel = t('Video');
    label(this.list, t('Videos: add one, fix its time'));
    label(this.more, t('More'));
    label(this.close, t('Close'), t('Close the video'));
    label(this.sound, t('Sound on / off'), t('Sound'));
    label(this.previous, t('Previous clip'));
    label(this.next, t('Next clip'));
    setPictured(this.stats, `📊 ${t('Stats')}`);
    label(this.stats, t('Show the boat stats (I)'));
    this.silence.textContent = t('Remove sound');
    this.back.textContent = t('↺ back to clip');
    // The form and size buttons get their words there, since these depend on the layout's present
    // state.
    this.writeForm();
    this.cover.relang();
    // Without this the strip would find the same whistles and keep its labels in the former
    // language.
    this.strip.forget();
    if (this.clip) this.strip.show(this.clip);
  }

  /**
   * Keeps the menu and the `ariaExpanded` of its button in step; changing `hidden` elsewhere would
   * let them drift apart.
   */
  private fold(isFolded: boolean): void {
    this.menu.hidden = isFolded;
    this.more.ariaExpanded = String(!isFolded);
  }

  private toggleSize(): void {
    this.layout.floater.toggleExpanded();
    this.writeForm();
  }

  private toggleMode(): void {
    // The layout changes first, because writeForm() reads the new state from it.
    this.layout.toggle();
    this.writeForm();
  }

  private writeForm(): void {
    const { floats, floater } = this.layout;
    const { isExpanded } = floater;
    // Icon and label name what a tap will do, not what is: a floating player offers to split the
    // window. Size can be changed by button only while it floats.
    setIcon(this.mode, floats ? 'split' : 'float');
    label(this.mode, floats ? t('Split the window: map and video') : t('Float the video over the map'));
    this.size.hidden = !floats;
    setIcon(this.size, isExpanded ? 'smaller' : 'bigger');
    label(this.size, isExpanded ? t('Smaller') : t('Bigger'));
  }

  /**
   * Height by width. A film of 1920 × 1080 gives 0.5625; one of 2000 × 500 gives 0.25, which is
   * raised to 0.4.
   */
  private aspect(): number {
    // Both are 0 until the browser has read the file's metadata; till then the clip's own figures
    // count, and they may be missing, too.
    const { videoWidth, videoHeight } = this.film.element;
    const { w, h } = videoWidth && videoHeight ? { w: videoWidth, h: videoHeight } : (this.clip ?? USUAL);
    return clamp(w && h ? h / w : USUAL.h / USUAL.w, FLATTEST, TALLEST);
  }
}
