import { make } from '#base/elements';
import type { Box, Follower } from '#base/freeroom';
import { readStored, writeStored } from '#base/storage';
import type { BoatState } from '#race/sim/types';
import type { FlowWord } from '../flow';
import type { Telltales } from '../telltales';
import { LensPicture } from './picture';
import { lensTop } from './place';
import './lens.css';

const KEYS = { place: 'ventrellorace.lenspos.v1', size: 'ventrellorace.lenssize.v1' };

/** The ring's colour, and the text that says what to do. */
const WORDS: Readonly<Record<FlowWord, { ring: string; hint: string }>> = {
  good: { ring: '#3ddc84', hint: 'trimGood' },
  luff: { ring: '#ffce4d', hint: 'lensBearAway' },
  tack: { ring: '#ffce4d', hint: 'lensTack' },
  stall: { ring: '#ff6b6b', hint: 'lensHeadUp' },
  limp: { ring: '#ff6b6b', hint: 'lensLimp' },
  run: { ring: '#8ecae6', hint: 'lensRun' },
};

const LONG_HINT = 16;
const PICTURE_MS = 33;
/** A sailor on the edge of a trim would else get texts too fast to read. */
const SETTLED_MS = 400;
const MOST_RATIO = 2;

/** What moves the lens about the page. */
type MakeDraggable = (
  element: HTMLElement,
  options: { key: string; top: () => number; grip: false; onTap: () => void; onChange: () => void },
) => { readonly moved: boolean; relayout(): void };

interface SailLensOptions {
  /** The game's texts. */
  t(key: string): string;
  /** The lowest px row of the top bar, 0 while that is hidden. */
  top(): number;
  makeDraggable: MakeDraggable;
  /** Has the lens placed, by its `elements` and `place`, after it has changed. */
  changed(): void;
}

/** The close-up of the player's telltales, in a round glass over the race; one for the page's life. */
export class SailLens implements Pick<Follower, 'elements' | 'place'> {
  private on = true;
  private running = false;
  private big = readStored(KEYS.size) === 'big';
  private last = Number.NEGATIVE_INFINITY;
  /** What the lens says, and whose sail it says it of. */
  private word: FlowWord = 'good';
  private told: Telltales | null = null;
  /** What the yarns have said of late, and since when. */
  private latest: FlowWord = 'good';
  private since = 0;
  /** Of the picture, px. */
  private width = 0;
  private readonly canvas = make('canvas');
  private readonly tag = make('span', { className: 'lens-tag', hidden: true });
  private readonly caption = make('span', { className: 'lens-cap' });
  private readonly el = make(
    'div',
    { id: 'lens', className: this.big ? 'big' : '', role: 'img', hidden: true },
    this.canvas,
    this.tag,
    this.caption,
  );
  private readonly picture = new LensPicture(this.canvas.getContext('2d')!);
  private readonly drag: ReturnType<MakeDraggable>;

  constructor(private readonly options: SailLensOptions) {
    this.el.dataset.covers = '';
    document.body.append(this.el);
    this.drag = options.makeDraggable(this.el, {
      key: KEYS.place,
      top: options.top,
      grip: false,
      onTap: () => this.toggleSize(),
      onChange: options.changed,
    });
  }

  /** The player's wish. */
  setEnabled(on: boolean): void {
    this.on = on;
    this.layout();
  }

  /** Whether a race is on the screen. */
  setRunning(on: boolean): void {
    this.running = on;
    this.layout();
  }

  /** There to be read; a small window may have no room for it. */
  get visible(): boolean {
    return this.width > 0;
  }

  private get isWanted(): boolean {
    return this.on && this.running;
  }

  /** Once a frame; `now` is the page's clock in ms. */
  frame(now: number, tells: Telltales | null, st: Pick<BoatState, 'irons' | 'capsized'>): void {
    if (!tells || !this.visible || now - this.last < PICTURE_MS || document.hidden) return;
    this.last = now;
    const size = Math.round(this.width * Math.min(devicePixelRatio || 1, MOST_RATIO));
    if (this.canvas.width !== size) this.canvas.width = this.canvas.height = size;
    if (this.hasNews(tells, now)) this.tell(tells, st);
    this.picture.draw(size, tells, now / 1000);
  }

  private hasNews(tells: Telltales, now: number): boolean {
    const { word } = tells.flow;
    if (word !== this.latest) {
      this.latest = word;
      this.since = now;
    }
    return tells !== this.told || (word !== this.word && now - this.since >= SETTLED_MS);
  }

  /** The word, and what to do about it. */
  private tell(tells: Telltales, st: Pick<BoatState, 'irons' | 'capsized'>): void {
    const { el, tag, caption } = this;
    const { t } = this.options;
    const { word } = tells.flow;
    this.word = word;
    this.told = tells;
    const jib = tells.place.on === 'jib' ? t('lensJib') : '';
    const hint = t(word === 'limp' ? whyLimp(st) : WORDS[word].hint);
    tag.textContent = jib;
    tag.hidden = !jib;
    caption.textContent = hint;
    caption.classList.toggle('long', hint.length > LONG_HINT);
    el.style.setProperty('--lring', WORDS[word].ring);
    el.ariaLabel = `${t('lensName')}${jib && ` (${jib})`}: ${hint}`;
  }

  private toggleSize(): void {
    this.big = !this.big;
    writeStored(KEYS.size, this.big ? 'big' : 'small');
    this.el.classList.toggle('big', this.big);
    this.layout();
  }

  elements(): readonly HTMLElement[] {
    return [this.el];
  }

  /** At its own place beside what else covers the picture, unless the player has given it another. A window may have no
   *  room left for it. */
  place(others: readonly Readonly<Box>[]): void {
    const { el, drag } = this;
    el.classList.remove('no-room');
    // Asked here, as in a frame it would cost the browser a layout. The page's style hides the lens in some windows.
    this.width = this.canvas.clientWidth;
    if (!this.visible) return;
    // Takes it where an earlier visit left it, too.
    drag.relayout();
    if (drag.moved) return;
    const { left, right, width } = el.getBoundingClientRect();
    const top = lensTop({ left, right, size: width }, others);
    el.style.top = `${top}px`;
    if (top + width <= innerHeight) return;
    el.classList.add('no-room');
    this.width = 0;
  }

  private layout(): void {
    this.el.hidden = !this.isWanted;
    this.options.changed();
  }
}

function whyLimp({ irons, capsized }: Pick<BoatState, 'irons' | 'capsized'>): string {
  if (irons) return 'irons';
  return capsized > 0 ? 'st_capsized' : WORDS.limp.hint;
}
