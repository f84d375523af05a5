import { type Box, largestFree } from './freeroom/largest';

export type { Box } from './freeroom/largest';

interface FreeRoomOptions {
  /** What is covered, and may reach beyond the window. */
  picture: HTMLElement;
  /** So much the picture needs; with less free, panels fold, px. */
  least: { width: number; height: number };
}

/** Words keep this far from whatever covers the picture, px. */
const MARGIN = 4;
/** What moves or hides an element. */
const LOOKS = ['class', 'style', 'hidden', 'open'];

/**
 * The largest rectangle of a picture that nothing covers. A page marks what covers it, in its markup or whenever it
 * makes an element:
 *
 * - `data-covers`: a bar, sheet, pane or card. The free room ends where it begins.
 * - `data-covers="little"`: too small to move the picture for, yet words keep off it, too.
 * - `data-folds="1"`, on one of these or inside: not needed, and the first to go (`2` the next) when the free room gets
 *   too small. It then has the attribute `data-folded`, and the page's style says what that looks like.
 *
 * The page is measured only after one of these has changed, so that reading `rect` and `boxes` costs nothing. No style
 * of what covers the picture may hang on the free room itself.
 */
export class FreeRoom {
  /** Always the same record. */
  readonly rect: Readonly<Box> = { left: 0, top: 0, right: 0, bottom: 0 };
  /** The whole picture, also where it is covered or beyond the window. Always the same record. */
  readonly picture: Readonly<Box> = { left: 0, top: 0, right: 0, bottom: 0 };
  /** All that covers the picture. */
  boxes: readonly Readonly<Box>[] = [];

  private covers: HTMLElement[] = [];
  /** The elements that `boxes` were measured from, in the same order. */
  private seen: HTMLElement[] = [];
  private readonly listeners = new Set<() => void>();
  private readonly sizes = new ResizeObserver(() => this.measure());
  private readonly looks = new MutationObserver((changes) => {
    if (changes.some(isNews)) this.measureSoon();
  });
  private readonly comings = new MutationObserver((changes) => {
    if (changes.some(bringsCover)) this.collect();
  });
  private frame = 0;

  constructor(private readonly options: FreeRoomOptions) {
    const soon = () => this.measureSoon();
    addEventListener('resize', soon);
    document.addEventListener('transitionend', soon);
    document.addEventListener('animationend', soon);
    this.comings.observe(document.body, {
      childList: true,
      subtree: true,
      attributeFilter: ['data-covers', 'data-folds'],
    });
    this.collect();
  }

  /** All boxes but one element's own: for a piece that covers the picture and looks for room beside the rest. */
  boxesBeside(element: HTMLElement): Readonly<Box>[] {
    return this.boxes.filter((_, i) => this.seen[i] !== element);
  }

  /** What words in the picture keep off, px of the picture. */
  wordless(): [left: number, top: number, right: number, bottom: number][] {
    const { left: x, top: y } = this.picture;
    return this.boxes.map(({ left, top, right, bottom }) => [
      left - x - MARGIN,
      top - y - MARGIN,
      right - x + MARGIN,
      bottom - y + MARGIN,
    ]);
  }

  /** Told whenever `rect` or `boxes` changed; answers how to stop that. */
  listen(listener: () => void): () => void {
    this.listeners.add(listener);
    return () => this.listeners.delete(listener);
  }

  /** Measures now: for whoever has just changed the page and goes on with what is free. */
  measure(): void {
    cancelAnimationFrame(this.frame);
    this.frame = 0;
    const before = this.written();
    this.fold();
    // Folding has just changed attributes itself, which is no reason to measure again.
    this.looks.takeRecords();
    if (this.written() === before) return;
    for (const listener of this.listeners) listener();
  }

  private written(): string {
    return JSON.stringify([this.rect, this.picture, this.boxes]);
  }

  private measureSoon(): void {
    this.frame ||= requestAnimationFrame(() => this.measure());
  }

  /** Finds what is marked, and watches it. */
  private collect(): void {
    this.covers = [...document.querySelectorAll<HTMLElement>('[data-covers]')];
    this.sizes.disconnect();
    this.looks.disconnect();
    const { picture } = this.options;
    const watched = new Set<Element>();
    for (const element of [picture, ...this.covers]) {
      this.sizes.observe(element);
      // What stands in a row moves when its neighbours grow.
      if (element.parentElement) this.sizes.observe(element.parentElement);
      for (let at: Element | null = element; at; at = at.parentElement) watched.add(at);
    }
    for (const element of watched)
      this.looks.observe(element, { attributeFilter: LOOKS, attributeOldValue: true });
    this.measureSoon();
  }

  /** Folds as little as it can, always beginning with all panels open: so it never goes back and forth. */
  private fold(): void {
    const folding = [...document.querySelectorAll<HTMLElement>('[data-folds]')].sort(
      (a, b) => Number(a.dataset.folds) - Number(b.dataset.folds),
    );
    const last = { ...this.rect };
    for (const element of folding) delete element.dataset.folded;
    this.read(last);
    for (const element of folding) {
      if (!this.isSmall()) return;
      if (!boxOf(element)) continue;
      const size = sizeOf(this.rect);
      element.dataset.folded = '';
      this.read(last);
      if (sizeOf(this.rect) > size) continue;
      delete element.dataset.folded;
      this.read(last);
    }
  }

  private read(last: Box): void {
    const { left, top, right, bottom } = this.options.picture.getBoundingClientRect();
    const picture = Object.assign(this.picture, { left, top, right, bottom });
    const bounds = {
      left: Math.max(0, picture.left),
      top: Math.max(0, picture.top),
      right: Math.min(innerWidth, picture.right),
      bottom: Math.min(innerHeight, picture.bottom),
    };
    const boxes: Box[] = [];
    const large: Box[] = [];
    this.seen = [];
    for (const element of this.covers) {
      const box = boxOf(element);
      if (!box) continue;
      boxes.push(box);
      this.seen.push(element);
      if (element.dataset.covers !== 'little') large.push(box);
    }
    this.boxes = boxes;
    Object.assign(this.rect, largestFree(bounds, large, sizeOf(last) ? last : undefined, this.options.least));
  }

  private isSmall(): boolean {
    const { left, top, right, bottom } = this.rect;
    const { width, height } = this.options.least;
    return right - left < width || bottom - top < height;
  }
}

/** Null for what is not to be seen. */
function boxOf(element: HTMLElement): Box | null {
  const { left, top, right, bottom } = element.getBoundingClientRect();
  if (left >= right || top >= bottom || getComputedStyle(element).visibility === 'hidden') return null;
  // A bar may keep what it has no room for out of sight.
  const bar = element.parentElement;
  if (bar && getComputedStyle(bar).overflowY === 'hidden' && top >= bar.getBoundingClientRect().bottom)
    return null;
  return { left, top, right, bottom };
}

function sizeOf({ left, top, right, bottom }: Readonly<Box>): number {
  return (right - left) * (bottom - top);
}

/** Browsers report an attribute that was set again to the value it had, too. */
function isNews({ target, attributeName, oldValue }: MutationRecord): boolean {
  return (target as Element).getAttribute(attributeName!) !== oldValue;
}

/** A text that changes is reported as added nodes, too: only those that cover the picture count. */
function bringsCover({ type, addedNodes }: MutationRecord): boolean {
  if (type === 'attributes') return true;
  for (const node of addedNodes) {
    if (node instanceof Element && (node.matches('[data-covers]') || node.querySelector('[data-covers]')))
      return true;
  }
  return false;
}
