import { clamp } from '#base/numbers';
import { viewportHeight, viewportWidth } from '../viewport';
import { type Box, boxOf, gapAround, isClear, shiftsDown } from './boxes';

/** A text is squeezed no narrower, px. */
const LEAST_WIDTH = 150;
const BOTTOM_GAP = 4;
/** A narrowed text is taller and may meet more. */
const MOST_SQUEEZES = 3;
const SQUEEZED = ['left', 'max-width', 'white-space', 'width'];

/** Moves a floating text off the obstacles: beside them where there is room, else below. False when it fits nowhere, and
 *  stays where the page puts it. While a text is moved down it has the attribute `data-fit-top`, and its own `top` in
 *  there: nobody else may set that then. */
export function fitText(element: HTMLElement, obstacles: readonly Box[]): boolean {
  release(element);
  const start = boxOf(element);
  if (!start || isClear(start, obstacles)) return true;
  const { top, transform } = getComputedStyle(element);
  const startTop = Number.parseFloat(top) || 0;
  const isCentred = transform !== 'none';
  for (const shift of shiftsDown(start, obstacles)) {
    release(element);
    if (shift) moveDown(element, startTop + shift);
    if (squeeze(element, obstacles, isCentred)) return true;
  }
  release(element);
  return false;
}

/** Narrows a text to the room beside the obstacles; false when that isn't enough. */
function squeeze(element: HTMLElement, obstacles: readonly Box[], isCentred: boolean): boolean {
  for (let squeezes = 0; ; squeezes++) {
    const box = boxOf(element);
    if (!box || box.bottom > viewportHeight() - BOTTOM_GAP) return false;
    if (isClear(box, obstacles)) return true;
    const [from, to] = gapAround(box, obstacles, viewportWidth());
    const room = to - from;
    const width = Math.min(box.right - box.left, room);
    if (squeezes === MOST_SQUEEZES || room < Math.min(box.right - box.left, LEAST_WIDTH)) return false;
    const middle = clamp((box.left + box.right) / 2, from + width / 2, to - width / 2);
    set(element, 'left', `${Math.round(isCentred ? middle : from)}px`);
    set(element, 'max-width', `${Math.floor(room)}px`);
    set(element, 'white-space', 'normal');
    set(element, 'width', 'max-content');
    element.dataset.fitWidth = '';
  }
}

function moveDown(element: HTMLElement, top: number): void {
  element.dataset.fitTop = element.style.top;
  set(element, 'top', `${top}px`);
}

/** Undoes the last fitting. */
function release(element: HTMLElement): void {
  const { dataset, style } = element;
  if (dataset.fitWidth !== undefined) {
    for (const property of SQUEEZED) style.removeProperty(property);
    delete dataset.fitWidth;
  }
  if (dataset.fitTop !== undefined) {
    style.removeProperty('top');
    style.top = dataset.fitTop;
    delete dataset.fitTop;
  }
}

/** Stronger than any rule of the page. */
function set(element: HTMLElement, property: string, value: string): void {
  element.style.setProperty(property, value, 'important');
}
