/** Where something stands on the page, px. */
export interface Box {
  left: number;
  top: number;
  right: number;
  bottom: number;
}

/** Between a text and what it avoids, and at the window's sides, px. */
const GAP = 8;
/** Overlaps up to this are none, px. */
const TOUCHING = 1;
/** What is so near above or below a text counts as beside it: the text may grow when it is narrowed. */
const NEAR = 2;
/** Shifts that differ less are the same one, px. */
const SAME_SHIFT = 1;

/** Null for what is not shown. An element that pulses keeps the same box all the time. */
export function boxOf(element: HTMLElement): Box | null {
  const { offsetWidth: width, offsetHeight: height } = element;
  if (element.hidden || !width || !height) return null;
  const drawn = element.getBoundingClientRect();
  const left = (drawn.left + drawn.right - width) / 2;
  const top = (drawn.top + drawn.bottom - height) / 2;
  return { left, top, right: left + width, bottom: top + height };
}

export function isClear(box: Box, obstacles: readonly Box[]): boolean {
  return obstacles.every(
    ({ left, top, right, bottom }) =>
      left >= box.right - TOUCHING ||
      right <= box.left + TOUCHING ||
      top >= box.bottom - TOUCHING ||
      bottom <= box.top + TOUCHING,
  );
}

/** How far down a text may have to go, the least first: not at all, or below one of the obstacles. */
export function shiftsDown({ top }: Box, obstacles: readonly Box[]): number[] {
  const below = obstacles.map(({ bottom }) => bottom + GAP - top).filter((shift) => shift > SAME_SHIFT / 2);
  return [0, ...below.sort((a, b) => a - b)].filter(
    (shift, i, all) => !i || shift - all[i - 1]! > SAME_SHIFT,
  );
}

/** The free stretch between the obstacles on either side of a text. */
export function gapAround(box: Box, obstacles: readonly Box[], windowWidth: number): [number, number] {
  let from = GAP;
  let to = windowWidth - GAP;
  for (const { left, top, right, bottom } of obstacles) {
    if (top >= box.bottom + NEAR || bottom <= box.top - NEAR) continue;
    if (left + right < box.left + box.right) from = Math.max(from, right + GAP);
    else to = Math.min(to, left - GAP);
  }
  return [from, to];
}
