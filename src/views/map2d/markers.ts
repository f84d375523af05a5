/*
 * Draws one boat or buoy on a 2D canvas as a filled, outlined shape around a given pixel. One test
 * on the model decides both shape and fill, so the two always agree. The canvas keeps the last
 * stroke, fill and join settings afterwards.
 */
import type { FleetBoat } from '#world/fleet/boats';

const SIZE = { mine: 11, other: 9 };
/** An arrowhead that points up, in sizes: the tip, a corner, the notch. */
const ARROW = { tip: -1.5, aside: 0.85, foot: 1, notch: 0.45 };
const OUTLINE = {
  mine: { colour: '#ffb547', width: 2.5 },
  other: { colour: '#fff', width: 1.8 },
  mark: { colour: '#06202b', width: 2 },
};
const MARK = {
  disc: 0.75,
  ring: 1.25,
  ringWidth: 1.5,
  colour: '#ffd23f',
  ringColour: 'rgba(255, 210, 63, .55)',
};
const DEG = Math.PI / 180;

/** A boat as an arrow along its heading, a mark as a yellow disc in a ring; x and y are overlay px. */
export function drawMarker(
  g: CanvasRenderingContext2D,
  b: FleetBoat,
  x: number,
  y: number,
  isMine: boolean,
): void {
  const size = isMine ? SIZE.mine : SIZE.other;
  const isRound = isMark(b);
  g.beginPath();
  if (isRound) g.arc(x, y, MARK.disc * size, 0, 2 * Math.PI);
  else traceArrow(g, x, y, size, (b.hdg ?? 0) * DEG);
  // Being mine is tested first, so a mark that is mine keeps its round shape but takes this
  // outline.
  const { colour, width } = isMine ? OUTLINE.mine : isRound ? OUTLINE.mark : OUTLINE.other;
  g.fillStyle = markerColour(b);
  g.fill();
  g.strokeStyle = colour;
  g.lineWidth = width;
  g.lineJoin = 'round';
  g.stroke();
  if (!isRound) return;
  // Without a new path the ring's stroke would also run over the disc's outline.
  g.beginPath();
  g.arc(x, y, MARK.ring * size, 0, 2 * Math.PI);
  g.strokeStyle = MARK.ringColour;
  g.lineWidth = MARK.ringWidth;
  g.stroke();
}

export function isMark({ info }: FleetBoat): boolean {
  return info.model === 'buoy';
}

export function markerColour(b: FleetBoat): string {
  return isMark(b) ? MARK.colour : b.info.color;
}

function traceArrow(g: CanvasRenderingContext2D, x: number, y: number, size: number, heading: number): void {
  // Canvas y grows downward, so this turns clockwise from up. At size 9 the tip lies 13.5 px above
  // the middle for heading 0, and 13.5 px to its right for 90°.
  const sin = size * Math.sin(heading);
  const cos = size * Math.cos(heading);
  const { tip, aside, foot, notch } = ARROW;
  g.moveTo(x - tip * sin, y + tip * cos);
  g.lineTo(x + aside * cos - foot * sin, y + aside * sin + foot * cos);
  g.lineTo(x - notch * sin, y + notch * cos);
  g.lineTo(x - aside * cos - foot * sin, y - aside * sin + foot * cos);
  g.closePath();
}
