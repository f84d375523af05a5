/*
 * Puts the course into the picture in two steps: `includeCourse` tells the view what it has to
 * hold, and `drawCourse` paints lines and marks once the view has settled. A missing board, line
 * or mark position is passed over in both.
 */
import type { Projector } from '#base/geo';
import type { BoardLine, RaceBoard } from '#broadcast/board';
import { short } from '#broadcast/hud/words';
import type { MapView } from './view';

const ACCENT = '#ffb454';
const PAPER = '#f4fafb';
/** Px of the 1920 × 1080 design. */
const SIZE = { line: 4, mark: 10, name: 24 };

/** What is said to lie further from the session is a mistake, metres. */
const WATERS = 20_000;

/** Has the course in the picture; before and after the race, only its line. */
export function includeCourse(view: MapView, board: RaceBoard | null, projector: Projector): void {
  const include = (lat: number, lon: number) => {
    const [x, z] = projector.toXZ(lat, lon);
    // One mark with a wrong position would otherwise shrink the race to a speck. Only the framing
    // checks this: a mark 25 000 m off is left out here, yet `drawCourse` does not skip it.
    if (Math.hypot(x, z) < WATERS) view.include(x, z);
  };
  const { start } = board?.lines ?? {};
  // In any other phase this is an empty list, though `drawCourse` still paints the marks.
  for (const { lat, lon } of (board?.phase === 'racing' && board.course?.marks) || []) {
    // Compared with null, since 0 is a valid latitude and longitude.
    if (lat != null && lon != null) include(lat, lon);
  }
  // The finish line has no say in the framing.
  if (!start) return;
  include(start.aLat, start.aLon);
  include(start.bLat, start.bLon);
}

export function drawCourse(
  g: CanvasRenderingContext2D,
  view: MapView,
  board: RaceBoard | null,
  projector: Projector,
  s: number,
): void {
  const { start, finish } = board?.lines ?? {};
  if (finish) drawLine(g, view, finish, projector, s, PAPER);
  // Painted second, so the start's colour is on top where both lines share a place.
  if (start) drawLine(g, view, start, projector, s, ACCENT);
  g.textAlign = 'center';
  g.font = `700 ${SIZE.name * s}px Bricolage, sans-serif`;
  for (const { lat, lon, name } of board?.course?.marks ?? []) {
    if (lat == null || lon == null) continue;
    const [x, z] = projector.toXZ(lat, lon);
    const left = view.left(x);
    const top = view.top(z);
    dot(g, left, top, SIZE.mark * s, ACCENT);
    g.fillStyle = ACCENT;
    // The text stands 20 design pixels above the middle of a dot with radius 10, which leaves 10
    // between them.
    g.fillText(short(name), left, top - 2 * SIZE.mark * s);
  }
}

function drawLine(
  g: CanvasRenderingContext2D,
  view: MapView,
  { aLat, aLon, bLat, bLon }: BoardLine,
  projector: Projector,
  s: number,
  colour: string,
): void {
  const [ax, az] = projector.toXZ(aLat, aLon);
  const [bx, bz] = projector.toXZ(bLat, bLon);
  g.beginPath();
  g.moveTo(view.left(ax), view.top(az));
  g.lineTo(view.left(bx), view.top(bz));
  g.strokeStyle = colour;
  g.lineWidth = SIZE.line * s;
  g.stroke();
  // The ends get a radius of 6.4 design pixels, wider than the line's half width of 2, so they
  // stand out.
  dot(g, view.left(ax), view.top(az), SIZE.line * 1.6 * s, colour);
  dot(g, view.left(bx), view.top(bz), SIZE.line * 1.6 * s, colour);
}

function dot(g: CanvasRenderingContext2D, x: number, y: number, radius: number, colour: string): void {
  // Without a new path the fill would take in what was traced before.
  g.beginPath();
  g.arc(x, y, radius, 0, 2 * Math.PI);
  g.fillStyle = colour;
  g.fill();
}
