/*
 * Builds towers, cranes, vessels and moles out of bars, blocks, walls and turned profiles, adding
 * them to the model the caller passes in. Cranes and vessels are laid out in a frame, where u runs
 * across and v ahead, and `at.point` or `at.ring` turns those into the model's metres before a
 * height is added. The tower and the mole take points in the model's metres directly.
 * `moleOutline` touches no model: it returns a flat ring, using the same sideways offset as
 * `mole`.
 */
import type { Model } from './model';
import { box, type Frame, type Point, rectangle } from './plane';

/** What stands and lies along a working waterfront, for the landmark models. */

const STEEL = '#5b6670';
const RUST = '#8a3b2c';

/** A round tower in bands of two colours with a gallery and a lantern. */
export function lighthouse(
  model: Model,
  at: Point,
  foot: number,
  height: number,
  r: number,
  bands: string[],
): void {
  // Six bands climb to 82% of the height, the colours repeating in turn, so `bands` needs at least
  // one. The radius shrinks towards 0.72 r, the value that closes the profile at `head`; the two
  // must change together. With a height of 20 the head is 16.4 above the foot.
  const count = 6;
  const profile = Array.from({ length: count }, (_, k): [number, number, string] => {
    const f = k / count;
    return [r * (1 - 0.28 * f), foot + height * 0.82 * f, bands[k % bands.length]!];
  });
  const head = foot + height * 0.82;
  model.turned(at, 14, [...profile, [r * 0.72, head]]);
  // Starts at the radius where the tower ends, so no gap shows. The gallery is a fixed 0.5 m thick
  // and the lantern ends a tenth of the height above `head`, so the height must exceed 5 m to keep
  // the profile rising.
  model.turned(at, 14, [
    [r * 0.72, head, '#3c4248'],
    [r, head],
    [r, head + 0.5],
    [r * 0.5, head + 0.5, '#ffe9a8'],
    [r * 0.5, head + height * 0.1, '#a33227'],
    [r * 0.66, head + height * 0.1],
    [0, foot + height],
  ]);
}

/** A gantry crane on the quay, its boom over the water ahead (v). */
export function gantryCrane(model: Model, at: Frame, colour: string, height = 34): void {
  const leg = (u: number, v: number) =>
    model.bar([...at.point(u, v), 0.5], [...at.point(u, v), height], 1.3, colour);
  // The front legs stand at v = 0 and the rear ones 18 m behind, so the frame's origin is the
  // middle of the waterside legs. Each side gets a cross beam at 45% of the height and a diagonal
  // up to the front leg.
  for (const u of [-8, 8]) {
    leg(u, 0);
    leg(u, -18);
    model.bar([...at.point(u, -18), height * 0.45], [...at.point(u, 0), height * 0.45], 1, colour);
    model.bar([...at.point(u, -18), height * 0.45], [...at.point(u, 0), height], 0.7, colour);
  }
  for (const v of [0, -18]) model.bar([...at.point(-8, v), height], [...at.point(8, v), height], 1.2, colour);
  // The tip that holds both stays, 52.7 m up for the default height. The stays end 2 m short of
  // the boom's two ends, midway between its twin girders.
  const mast: [number, number, number] = [...at.point(0, 0), height * 1.55];
  for (const u of [-2.5, 2.5]) {
    model.bar([...at.point(u, -34), height], [...at.point(u, 38), height], 1.3, colour);
    model.bar([...at.point(u, 0), height], mast, 0.9, colour);
  }
  model.bar(mast, [...at.point(0, 36), height], 0.45, STEEL);
  model.bar(mast, [...at.point(0, -32), height], 0.45, STEEL);
  model.block(at.ring(box(-4, -32, 4, -22)), height + 0.6, height + 6, '#e8e6df');
}

/** A slewing harbour crane on four legs. */
export function slewingCrane(model: Model, at: Frame, colour: string): void {
  // Each foot's corner is drawn in to 60% at the top, so the legs lean inwards to carry the cabin
  // that starts at 14 m.
  for (const [u, v] of rectangle(9, 9))
    model.bar([...at.point(u, v), 0.5], [...at.point(u * 0.6, v * 0.6), 14], 0.9, colour);
  model.block(at.ring(rectangle(6, 8, 0, -1)), 14, 20, colour, '#d8d4c8');
  const top: [number, number, number] = [...at.point(0, -1), 27];
  model.bar([...at.point(0, -3), 20], top, 1.1, colour);
  for (const u of [-1.2, 1.2])
    model.bar([...at.point(u, 2), 17], [...at.point(u * 0.4, 25), 36], 0.8, colour);
  model.bar(top, [...at.point(0, 25), 36], 0.35, STEEL);
}

/** A ship lying still: hull, deckhouse and funnel; `cargo` colours the boxes on deck. */
export function ship(model: Model, at: Frame, length: number, hull: string, cargo: string[] = []): void {
  // All hull sizes follow from the length: 100 m gives a beam of 15, a deck at 6, a deckhouse up
  // to 16 and a funnel up to 20. `harbourSight` repeats the 0.15 for the ship's outline in the
  // water, so change both.
  const beam = length * 0.15;
  const side = length * 0.06;
  const half = length / 2;
  const outline: Point[] = [
    [-beam / 2, -half],
    [beam / 2, -half],
    [beam / 2, half * 0.7],
    [beam * 0.25, half * 0.92],
    [0, half],
    [-beam * 0.25, half * 0.92],
    [-beam / 2, half * 0.7],
  ];
  model.walls(at.ring(outline), -1, 1.2, RUST);
  model.block(at.ring(outline), 1.2, side, hull, '#7d7468');
  const house = at.ring(box(-beam * 0.46, -half * 0.92, beam * 0.46, -half * 0.66));
  const rows = { colour: '#2e3a44', w: 1, h: 1, every: 2.2, sills: [2, 5, 8] };
  model.block(house, side, side + length * 0.1, '#f1efe8', '#d9d6cc', rows);
  model.block(
    at.ring(rectangle(beam * 0.3, length * 0.04, 0, -half * 0.85)),
    side,
    side + length * 0.14,
    hull,
  );
  // Stacks share 1.2 half-lengths, each filling 1.1 of its 1.2 parts to leave a gap. With four on
  // a 100 m ship they start every 15 m from v = -28 and the last ends at 30.75, short of 35 where
  // the bow narrows. An empty list leaves the deck bare.
  cargo.forEach((colour, k) => {
    const v = -half * 0.56 + (k * half * 1.2) / cargo.length;
    // One, two or three layers of 2.6 m in turn, as (k * 7) % 3 runs 0, 1, 2.
    const piled = side + 2.6 * (1 + ((k * 7) % 3));
    model.block(
      at.ring(box(-beam * 0.42, v, beam * 0.42, v + (half * 1.1) / cargo.length)),
      side,
      piled,
      colour,
    );
  });
}

/** A yacht at her berth, sails furled, the bow ahead. */
export function yacht(model: Model, at: Frame, length: number): void {
  const half = length / 2;
  // Half the greatest width here, unlike in `ship`: a 10 m yacht is 3 m wide.
  const beam = length * 0.15;
  const deck = length * 0.1;
  const hull: Point[] = [
    [-beam * 0.8, -half],
    [beam * 0.8, -half],
    [beam, 0],
    [0, half],
    [-beam, 0],
  ];
  model.block(at.ring(hull), -0.2, deck, '#f2f1ec', '#d9d3c4');
  model.block(at.ring(box(-beam * 0.5, -half * 0.3, beam * 0.5, half * 0.35)), deck, deck + 0.45, '#e9e7e0');
  const foot = at.point(0, half * 0.2);
  model.bar([...foot, deck], [...foot, length * 1.3], 0.14, '#c9cdd0');
  const boom = deck + 1.1;
  // Varies the sail cover without a random draw: 7.5 m gives a remainder of 1.5 and blue, 8.5 m
  // gives 0.5 and the pale one.
  const cover = length % 2 > 1 ? '#2f4f7f' : '#e6e2d6';
  model.tent([...foot, boom], [...at.point(0, -half * 0.75), boom], 0.5, 0.3, cover);
}

/** A mole of boulders with a paved top, along a line of the model's own metres. */
export function mole(model: Model, line: Point[], half: number, top: number): void {
  // For each point, a function that steps sideways to the left of travel, using the direction
  // between its neighbours. Adjoining stretches call the same function for their shared point, so
  // bends stay closed. Those neighbours must not coincide, or the division fails.
  const edges = line.map((p, k) => {
    const a = line[Math.max(0, k - 1)]!;
    const b = line[Math.min(line.length - 1, k + 1)]!;
    const length = Math.hypot(b[0] - a[0], b[1] - a[1]);
    const left: Point = [(a[1] - b[1]) / length, (b[0] - a[0]) / length];
    return (off: number, u: number): [number, number, number] => [
      p[0] + left[0] * off,
      p[1] + left[1] * off,
      u,
    ];
  });
  for (let k = 0; k + 1 < edges.length; k++) {
    const [from, to] = [edges[k]!, edges[k + 1]!];
    // Corners go along the right edge and back along the left, so the smaller offset comes first
    // and all three strips turn the same way. For a half of 6 the paving spans -3 to 3 and the
    // slopes reach 9 on either side.
    const strip = (colour: string, right: [number, number], left: [number, number]) =>
      model.facet(colour, from(...right), to(...right), to(...left), from(...left));
    strip('#c3bdb0', [-half * 0.5, top], [half * 0.5, top]);
    strip('#8b877f', [half * 0.5, top], [half + 3, -1.5]);
    strip('#8b877f', [-half - 3, -1.5], [-half * 0.5, top]);
  }
}

/** The ground a mole covers, for the boats: its line widened on both sides. */
export function moleOutline(line: Point[], half: number): Point[] {
  const offset = (side: 1 | -1) =>
    line.map((p, k): Point => {
      const a = line[Math.max(0, k - 1)]!;
      const b = line[Math.min(line.length - 1, k + 1)]!;
      const length = Math.hypot(b[0] - a[0], b[1] - a[1]);
      return [p[0] + ((a[1] - b[1]) / length) * half * side, p[1] + ((b[0] - a[0]) / length) * half * side];
    });
  // Out along the right and back along the left makes one ring. A line from [0, 0] to [10, 0] with
  // half 2 gives [0, -2], [10, -2], [10, 2], [0, 2].
  return [...offset(-1), ...offset(1).reverse()];
}
