import { make } from '#base/elements';
import { lensBox } from '../telltales/lens/box';
import type { Taken } from './aim';

/** On narrower windows the line stands below what is at the top, px. */
const NARROW = 600;
const UNKNOWN_WIDTH = 400;
const GAP = 8;
const MEASURE_MS = 500;

/** The words that go with the pointer. */
export class GuideLine {
  readonly el = make('div', { id: 'gdLine', role: 'status', hidden: true });
  /** As it was measured last. */
  readonly taken: Taken = { linesEnd: 0, lens: null };
  private text = '';
  private measuredAt = Number.NEGATIVE_INFINITY;

  constructor() {
    document.body.append(this.el);
  }

  /** `isTurn` for a call to tack or gybe now. */
  say(text: string, isTurn: boolean): void {
    const { el } = this;
    if (text !== this.text) el.textContent = this.text = text;
    el.classList.toggle('turn', isTurn);
    if (el.hidden) el.hidden = false;
    const now = performance.now();
    if (now - this.measuredAt < MEASURE_MS) return;
    this.measuredAt = now;
    this.place();
    this.taken.linesEnd = bottomOf(this.el);
    this.taken.lens = lensBox();
  }

  private place(): void {
    const { style, dataset } = this.el;
    const lowest = (innerWidth || UNKNOWN_WIDTH) < NARROW ? lowestAtTop() : 0;
    const top = lowest ? `${Math.round(lowest + GAP)}px` : '';
    // So marked, the line is being kept off something else.
    if (dataset.fitTop === undefined && style.top !== top) style.top = top;
  }
}

/** The lower edge of the instruments and the penalty list, or 0. */
function lowestAtTop(): number {
  // The player may have moved the instruments down the screen.
  const hud = document.body.classList.contains('hud-away') ? null : document.getElementById('hud');
  return Math.max(bottomOf(hud), bottomOf(document.getElementById('penList')));
}

function bottomOf(element: HTMLElement | null): number {
  return element && !element.hidden && element.offsetHeight ? element.getBoundingClientRect().bottom : 0;
}
