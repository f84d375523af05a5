import { byId } from '#base/elements';

/** Window widths at which a bar's parts change, px. */
const WIDTHS = [350, 380, 480, 600, 900];
/** Left and right of a bar that has the whole window, px. */
const EDGES = 16;

/** Tells the styles how much room a bar has beside open sheets and clips: in a window 500 px wide, its `data-under` is
 *  "600 900". Older phones know no container queries. */
export function writeBarWidths(): void {
  for (const bar of [byId('top'), byId('bottom')]) {
    const { width } = bar.getBoundingClientRect();
    bar.dataset.under = WIDTHS.filter((most) => width + EDGES <= most).join(' ');
  }
}
