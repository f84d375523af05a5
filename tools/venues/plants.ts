import type { Rng } from '#base/rng';
import type { Model, Spot } from './model';
import { distance, type Point, type Ring } from './plane';

/** Plants that make a shore known from afar, light enough to stand by the hundred in a landmark model. */

const NEEDLES = ['#3d5c36', '#5f8247', '#7a9a55'] as const;
const PINE_SIDES = 5;
const REED = { foot: '#4f6036', stems: '#7b8c4a', plumes: '#b5a66c', back: '#84934f' };

/** A pine of the seaside: a bare reddish trunk under a flat crown. `at` and `foot` are the model's own metres. */
export function pine(model: Model, [x, y]: Point, foot: number, height: number, rng: Rng): void {
  const wide = height * (0.26 + 0.14 * rng());
  const turn = rng() * 6;
  const lean = (rng() - 0.5) * height * 0.12;
  const ring = (r: number, u: number, sides: number) =>
    Array.from({ length: sides }, (_, k): Spot => {
      const angle = turn + (k * 2 * Math.PI) / sides;
      const reach = r * (0.7 + 0.6 * rng());
      return [x + (lean * (u - foot)) / height + reach * Math.cos(angle), y + reach * Math.sin(angle), u];
    });
  model.cone(ring(0.36, foot - 1, 3), [x + lean * 0.8, y, foot + height * 0.9], '#9a6342');
  const crown = model.spots.length;
  strip(
    model,
    [
      [NEEDLES[0], ring(wide, foot + height * 0.6, PINE_SIDES)],
      [NEEDLES[1], ring(wide * 0.62, foot + height * 0.9, PINE_SIDES)],
    ],
    true,
  );
  model.spots.push([x + lean, y, foot + height], [x + lean * 0.6, y, foot + height * 0.5]);
  model.colours.push(NEEDLES[2], NEEDLES[0]);
  const [top, bottom] = [crown + 2 * PINE_SIDES, crown + 2 * PINE_SIDES + 1];
  for (let k = 0; k < PINE_SIDES; k++) {
    const next = (k + 1) % PINE_SIDES;
    model.triangles.push([crown + next, crown + k, bottom]);
    model.triangles.push([crown + PINE_SIDES + k, crown + PINE_SIDES + next, top]);
  }
}

/** A belt of reeds with its front along the line and its back to the line's left. A tuft stands at every point, so
 *  a belt that is only seen from afar needs few of them. */
export function reeds(model: Model, line: Ring, depth: number, rng: Rng): void {
  const behind = (k: number, off: number, u: number): Spot => {
    const [a, b] = [line[Math.max(0, k - 1)]!, line[Math.min(line.length - 1, k + 1)]!];
    const length = distance(a, b);
    const [x, y] = line[k]!;
    return [x + ((a[1] - b[1]) / length) * off, y + ((b[0] - a[0]) / length) * off, u];
  };
  const first = model.spots.length;
  strip(model, [
    [REED.foot, line.map((_, k) => behind(k, 0, -1))],
    [REED.stems, line.map((_, k) => behind(k, 0.5, 1.3 + 0.5 * rng()))],
  ]);
  for (let k = 0; k + 1 < line.length; k++) {
    const [x, y, u] = behind(k, 0.8 + rng(), 2.3 + 1.1 * rng());
    const [nx, ny] = line[k + 1]!;
    const along = 0.2 + 0.6 * rng();
    model.triangles.push([first + line.length + k, first + line.length + k + 1, model.spots.length]);
    model.spots.push([x + (nx - line[k]![0]) * along, y + (ny - line[k]![1]) * along, u]);
    model.colours.push(REED.plumes);
  }
  const rows = line.map((_, k) => k).filter((k) => k % 5 === 0 || k === line.length - 1);
  strip(model, [
    [REED.stems, rows.map((k) => behind(k, 0.5, 1.3))],
    [REED.back, rows.map((k) => behind(k, depth, 1.4 + rng()))],
  ]);
}

/** Lines of equally many points joined to a skin that is seen from the right of the first. */
function strip(model: Model, lines: [colour: string, line: Spot[]][], closed = false): void {
  const first = model.spots.length;
  const count = lines[0]![1].length;
  for (const [colour, line] of lines) {
    model.spots.push(...line);
    for (const _ of line) model.colours.push(colour);
  }
  for (let row = 0; row + 1 < lines.length; row++) {
    for (let k = 0; k < (closed ? count : count - 1); k++) {
      const low = first + row * count;
      const [a, b] = [low + k, low + ((k + 1) % count)];
      model.triangles.push([a, b, b + count], [a, b + count, a + count]);
    }
  }
}
