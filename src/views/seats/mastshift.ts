/** How far down the clear band between the page's bars the mast seat's horizon stands. */
const HORIZON = 0.28;

/** How far to shift a picture `h` px tall, px downwards, so that the mast seat's horizon stands well between bars
 *  that leave the picture clear from `top` to `bottom`. */
export function mastShiftY(h: number, top: number, bottom: number, fovDeg = 82, down = 0.21): number {
  const focal = h / 2 / Math.tan((fovDeg * Math.PI) / 360);
  const horizonAboveMiddle = focal * Math.tan(down);
  return top + HORIZON * Math.max(0, bottom - top) + horizonAboveMiddle - h / 2;
}
