/*
 * Paints a boat seen from above and the fading track behind it. Both place their points through
 * the view, and their sizes are design pixels times `s`.
 */
import type { Tracks } from '#session/tracks';
import { lastIndexAt } from '#session/tracks/poses';
import type { Pose } from '#session/types';
import type { MapView } from './view';

/** How long a boat's wake is, ms; it fades in so many steps. */
const WAKE_MS = 75_000;
const WAKE_STEPS = 3;
/** Px of the 1920 × 1080 design. */
const HULL = { length: 34, beam: 13, outline: 2.5 };
const WAKE_WIDTH = 4;

/** Where a boat has just been. */
export function drawWake(
  g: CanvasRenderingContext2D,
  view: MapView,
  tracks: Tracks,
  id: string,
  t: number,
  pose: Pose,
  colour: string,
  s: number,
): void {
  const series = tracks.series(id);
  g.strokeStyle = colour;
  g.lineWidth = WAKE_WIDTH * s;
  g.lineJoin = 'round';
  for (let step = 0; step < WAKE_STEPS; step++) {
    // With 75 s in 3 steps, the first runs from t − 75 s to t − 50 s at alpha 0.25, the next to t
    // − 25 s at 0.5, the last to t at 0.75.
    const from = t - WAKE_MS * (1 - step / WAKE_STEPS);
    const to = from + WAKE_MS / WAKE_STEPS;
    g.globalAlpha = (step + 1) / (WAKE_STEPS + 1);
    g.beginPath();
    // The index is kept from going below 0; the loop ends at the first fix after `to` or at the
    // end of the series.
    for (let i = Math.max(0, lastIndexAt(series, from)); series[i] && series[i]!.t <= to; i++) {
      g.lineTo(view.left(series[i]!.x), view.top(series[i]!.z));
    }
    // The moment shown mostly falls between fixes, so the last piece is drawn on to the hull.
    if (step === WAKE_STEPS - 1) g.lineTo(view.left(pose.x), view.top(pose.z));
    g.stroke();
  }
  // Hulls and names use the same context and must not be see-through.
  g.globalAlpha = 1;
}

/** A hull from above, its bow along the heading. */
export function drawHull(
  g: CanvasRenderingContext2D,
  view: MapView,
  { x, z, hdg, cog }: Pose,
  colour: string,
  s: number,
): void {
  const half = HULL.length / 2;
  const side = HULL.beam / 2;
  g.save();
  g.translate(view.left(x), view.top(z));
  // The bow is drawn pointing up, and canvas angles run clockwise, so 90° points right. Without a
  // heading the course over ground serves, then 0.
  g.rotate(((hdg ?? cog ?? 0) * Math.PI) / 180);
  // From here on lengths are plain design pixels, the outline's width included; the bow lies 17
  // above the middle.
  g.scale(s, s);
  g.beginPath();
  g.moveTo(0, -half);
  g.bezierCurveTo(side * 1.3, -half * 0.3, side * 1.2, half * 0.5, side * 0.8, half);
  g.lineTo(-side * 0.8, half);
  g.bezierCurveTo(-side * 1.2, half * 0.5, -side * 1.3, -half * 0.3, 0, -half);
  g.fillStyle = colour;
  g.fill();
  g.strokeStyle = '#fff';
  g.lineWidth = HULL.outline;
  g.stroke();
  g.restore();
}
