import type { Reserve } from './types';

const LONGEST = 110;
const ROUND_LENGTHS = [10, 5, 2, 1];
/** In the lower left corner of what is free, never nearer to the map's upper and lower edges. Px. */
const PLACE = { aside: 14, overFoot: 14, leastTop: 60, leastBottom: 40 };
const SHADOW = 'rgba(0, 0, 0, .55)';
const FONT = '600 11px system-ui, sans-serif';

/** How much ground a short line stands for. */
export function scaleBar(
  g: CanvasRenderingContext2D,
  mpp: number,
  h: number,
  { left: covered, bottom }: Readonly<Reserve>,
): void {
  const metres = roundLength(LONGEST * mpp);
  const left = covered + PLACE.aside;
  const right = left + metres / mpp;
  const y = Math.max(PLACE.leastTop, h - Math.max(PLACE.leastBottom, bottom + PLACE.overFoot));
  g.lineCap = 'round';
  g.beginPath();
  g.moveTo(left, y);
  g.lineTo(right, y);
  stroke(g, SHADOW, 5);
  stroke(g, '#fff', 2.5);

  const text = metres < 1000 ? `${metres} m` : `${metres / 1000} km`;
  g.font = FONT;
  g.textAlign = 'left';
  g.textBaseline = 'alphabetic';
  g.lineJoin = 'round';
  g.lineWidth = 3;
  g.strokeStyle = SHADOW;
  g.strokeText(text, left, y - 4);
  g.fillStyle = '#fff';
  g.fillText(text, left, y - 4);
}

/** The largest of 1, 2, 5, 10, 20 … that is no longer than `longest`. */
function roundLength(longest: number): number {
  const power = 10 ** Math.floor(Math.log10(longest));
  return power * (ROUND_LENGTHS.find((factor) => factor * power <= longest) ?? 1);
}

function stroke(g: CanvasRenderingContext2D, colour: string, width: number): void {
  g.strokeStyle = colour;
  g.lineWidth = width;
  g.stroke();
}
