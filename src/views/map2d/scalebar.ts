const LEFT = 14;
const LONGEST = 110;
const ROUND_LENGTHS = [10, 5, 2, 1];
/** Over the bars at the page's foot, never nearer to the map's edges. Px. */
const PLACE = { overFoot: 14, leastTop: 60, leastBottom: 40 };
const SHADOW = 'rgba(0, 0, 0, .55)';
const FONT = '600 11px system-ui, sans-serif';

/** How much ground a short line over the page's foot stands for; `footTop` in px from the map's top. */
export function scaleBar(g: CanvasRenderingContext2D, mpp: number, h: number, footTop: number): void {
  const metres = roundLength(LONGEST * mpp);
  const right = LEFT + metres / mpp;
  const y = Math.max(PLACE.leastTop, Math.min(h - PLACE.leastBottom, footTop - PLACE.overFoot));
  g.lineCap = 'round';
  g.beginPath();
  g.moveTo(LEFT, y);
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
  g.strokeText(text, LEFT, y - 4);
  g.fillStyle = '#fff';
  g.fillText(text, LEFT, y - 4);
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
