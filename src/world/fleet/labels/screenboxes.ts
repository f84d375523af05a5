import type { ScreenBox } from '../types';

/** The page's boxes that labels keep off; those of the bars are their children, so that the gaps stay free. */
const BARS = ['top', 'bottom'];
const BOXES = [
  'top',
  'hud',
  'bottom',
  'help',
  'boatsheet',
  'setsheet',
  'windsheet',
  'sesssheet',
  'acctsheet',
];
const MARGIN_PX = 4;

/** Where the page's own boxes stand now, with a margin around each; `more` names further ones by their ids. */
export function screenBoxes(...more: string[]): ScreenBox[] {
  return [...BOXES, ...more]
    .flatMap((id) => {
      const element = document.getElementById(id);
      if (!element || element.hidden) return [];
      return BARS.includes(id) ? [...element.children] : [element];
    })
    .flatMap((element) => {
      if ((element as HTMLElement).hidden) return [];
      const { left, top, right, bottom, width, height } = element.getBoundingClientRect();
      if (!width || !height) return [];
      return [[left - MARGIN_PX, top - MARGIN_PX, right + MARGIN_PX, bottom + MARGIN_PX] satisfies ScreenBox];
    });
}
