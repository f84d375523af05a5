import { type Box, largestFree, worthOf } from './freeroom/largest';

export type { Box } from './freeroom/largest';

interface FreeRoomOptions {
  /** What is covered, and may reach beyond the window. */
  picture: HTMLElement;
  /** So much the picture needs; with less free, panels fold, px. */
  least: { width: number; height: number };
}

/** A piece of the page that looks for its place beside others. */
export interface Follower {
  /** Its place in the order: it keeps clear of those with a lower number, and those with a higher one of it. */
  order: number;
  /** A list to choose from, which takes whatever room there is: nothing folds for it, and it may lie over the rest. */
  isPassing?: boolean;
  /** The elements that it moves: marked with `data-covers`, or around what is. None while it stands where the page's
   *  style puts it. */
  elements(): readonly HTMLElement[];
  /** Puts it in its place; `boxes` is all that it has to keep clear of, `free` the best room between them, window px.
   *  May move or hide nothing else. */
  place(boxes: readonly Readonly<Box>[], free: Readonly<Box>): void;
}

/** Words keep this far from whatever covers the picture, px. */
const MARGIN = 4;
/** What folds uncovers some of the picture in any case: the free room itself may even lose a little by it. */
const LEAST_GAIN = 0.9;
/** A passing list that leaves less than this share of the free room lies over it: the picture stays where it is. */
const LEAST_LEFT = 0.2;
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
 * The page is measured only after one of these has changed, so that reading `rect` and `boxes` costs nothing.
 *
 * Everything that is placed or folded by what else stands on the page is so here, and nowhere else, always from the
 * beginning and in this order: who divides the window or stands where it was dragged (`divide`), then one by one whoever
 * looks for room beside the rest (`follow`). Where this leaves too little, a panel folds, and all is placed anew. Each
 * step sees only what the steps before it have done, so that the same page always ends up the same. A panel that watched
 * others' sizes by itself would make it flicker without end.
 */
export class FreeRoom {
  /** Always the same record. */
  readonly rect: Readonly<Box> = { left: 0, top: 0, right: 0, bottom: 0 };
  /** The whole picture, also where it is covered or beyond the window. Always the same record. */
  readonly picture: Readonly<Box> = { left: 0, top: 0, right: 0, bottom: 0 };
  /** All that covers the picture. */
  boxes: readonly Readonly<Box>[] = [];

  private covers: HTMLElement[] = [];
  private readonly listeners = new Set<() => void>();
  private readonly sizes = new ResizeObserver(() => this.measure());
  private readonly looks = new MutationObserver((changes) => {
    if (changes.some(isNews)) this.measureSoon();
  });
  private readonly comings = new MutationObserver((changes) => {
    if (changes.some(bringsCover)) this.collect();
  });
  private readonly dividers = new Set<() => void>();
  private followers: Follower[] = [];
  private isMeasuring = false;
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

  /** `place` moves what the page's styles build upon. It comes after those that were given earlier, and may hang on
   *  nothing that follows others. Answers how to stop that. */
  divide(place: () => void): () => void {
    this.dividers.add(place);
    this.measureSoon();
    return () => this.dividers.delete(place);
  }

  /** Has a piece placed beside what else covers the picture. Answers how to stop that. */
  follow(follower: Follower): () => void {
    this.followers = [...this.followers, follower].sort((a, b) => a.order - b.order);
    this.measureSoon();
    return () => {
      this.followers = this.followers.filter((other) => other !== follower);
    };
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
    // Whoever is placed may tell others so, who ask for just what is being done.
    if (this.isMeasuring) return;
    // What has come in this very moment counts, too.
    if (this.comings.takeRecords().some(bringsCover)) this.collect();
    cancelAnimationFrame(this.frame);
    this.frame = 0;
    const before = this.written();
    this.isMeasuring = true;
    try {
      this.layOut();
    } finally {
      this.isMeasuring = false;
    }
    // All this has just changed attributes itself, which is no reason to measure again.
    this.looks.takeRecords();
    if (this.written() === before) return;
    for (const listener of this.listeners) listener();
  }

  /** Measures before the next picture. */
  measureSoon(): void {
    this.frame ||= requestAnimationFrame(() => this.measure());
  }

  private written(): string {
    return JSON.stringify([this.rect, this.picture, this.boxes]);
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

  /** Folds as little as it can. Each try lays out the page from the beginning, so that it never goes back and forth. */
  private layOut(): void {
    const folding = [...document.querySelectorAll<HTMLElement>('[data-folds]')].sort(
      (a, b) => Number(a.dataset.folds) - Number(b.dataset.folds),
    );
    const { least } = this.options;
    for (const element of folding) delete element.dataset.folded;
    const last = sizeOf(this.rect) ? { ...this.rect } : undefined;
    let seen = this.arrange(last);
    let free = this.freeBeside(seen.filter(lasts));
    // One alone may free nothing: of bars one above the other, only all together may uncover a low picture.
    let idle: HTMLElement[] = [];
    for (const element of folding) {
      if (!this.isSmall(free)) break;
      if (!boxOf(element)) continue;
      element.dataset.folded = '';
      idle.push(element);
      const folded = this.arrange(last);
      const freer = this.freeBeside(folded.filter(lasts));
      const gain = worthOf(freer, least) / worthOf(free, least);
      if (gain === 1 || !(gain > LEAST_GAIN)) continue;
      seen = folded;
      free = freer;
      idle = [];
    }
    if (idle.length) {
      for (const element of idle) delete element.dataset.folded;
      seen = this.arrange(last);
    }
    this.boxes = seen.map(({ box }) => box);
    Object.assign(this.picture, boxIn(this.options.picture));
    Object.assign(this.rect, this.freeBeside(seen, last));
  }

  /** Has everything placed as the page stands now, and answers all that covers the picture. */
  private arrange(last: Readonly<Box> | undefined): Seen[] {
    for (const place of this.dividers) place();
    const moving = this.followers.map((follower) => ({ follower, elements: follower.elements() }));
    const all = moving.flatMap(({ elements }) => elements);
    const seen = seenOf(this.covers.filter((cover) => !isIn(all, cover)));
    for (const { follower, elements } of moving) {
      if (!elements.length) continue;
      const boxes = seen.map(({ box }) => box);
      follower.place(boxes, this.freeBeside(seen, last));
      seen.push(
        ...seenOf(
          this.covers.filter((cover) => isIn(elements, cover)),
          follower.isPassing,
        ),
      );
    }
    return seen;
  }

  private freeBeside(seen: readonly Seen[], last?: Readonly<Box>): Box {
    const free = this.largestBeside(seen, last);
    if (seen.every(lasts)) return free;
    const { least } = this.options;
    const before = this.largestBeside(seen.filter(lasts), last);
    return worthOf(free, least) < LEAST_LEFT * worthOf(before, least) ? before : free;
  }

  private largestBeside(seen: readonly Seen[], last?: Readonly<Box>): Box {
    const { left, top, right, bottom } = boxIn(this.options.picture);
    const bounds = {
      left: Math.max(0, left),
      top: Math.max(0, top),
      right: Math.min(innerWidth, right),
      bottom: Math.min(innerHeight, bottom),
    };
    const large = seen.filter(({ isLittle }) => !isLittle).map(({ box }) => box);
    return largestFree(bounds, large, last, this.options.least);
  }

  private isSmall({ left, top, right, bottom }: Box): boolean {
    const { width, height } = this.options.least;
    return right - left < width || bottom - top < height;
  }
}

function isIn(elements: readonly HTMLElement[], cover: HTMLElement): boolean {
  return elements.some((element) => element.contains(cover));
}

interface Seen {
  box: Box;
  isLittle: boolean;
  isPassing: boolean;
}

const lasts = ({ isPassing }: Seen) => !isPassing;

function seenOf(covers: readonly HTMLElement[], isPassing = false): Seen[] {
  return covers.flatMap((cover) => {
    const box = boxOf(cover);
    return box ? { box, isLittle: cover.dataset.covers === 'little', isPassing } : [];
  });
}

function boxIn(element: HTMLElement): Box {
  const { left, top, right, bottom } = element.getBoundingClientRect();
  return { left, top, right, bottom };
}

/** Null for what is not to be seen. */
function boxOf(element: HTMLElement): Box | null {
  const { left, top, right, bottom } = boxIn(element);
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
