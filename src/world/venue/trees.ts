/*
 * Chooses spots for trees around a venue and turns them into instanced meshes. Woods spots come
 * from shuffled nodes of the relief's cover, shore spots from a walk along the outlines; treeLine
 * joins both lists, and plant draws each spot as a single tree or as a grove. The generators yield
 * between small pieces of work, so their caller decides when to go on. Random shares come from
 * seeded sequences, so adding, dropping or moving one draw changes the trees that come after it.
 */
import { Color, type InstancedMesh, Matrix4, Quaternion, Vector3 } from 'three';
import type { Point, Ring } from '#base/outlines';
import { type GroundHeight, KEEP_CLEAR } from './buildings';
import { type Draws, makeDraws } from './draws';
import type { Relief } from './files/decode';
import type { Steps } from './slices';
import { LAND_Y } from './terrain/ground';
import { isBoxEdge, type Shoreline } from './terrain/shore';
import { groveShape, Planting, treeShape } from './trees/planting';

/** Where no tree may stand. */
interface Clearing {
  x: number;
  z: number;
  radius: number;
}

type Blocked = (x: number, z: number, pad: number) => boolean;

/** The shore's trees, metres. */
const LINE = {
  leastSpacing: 14,
  nearest: 6,
  depth: 160,
  shortestSegment: 1,
  /** From the scene's origin. */
  farthest: 20000,
};
const SEEDS = { line: 7, forest: 11 };

/** A grove's trees reach this far from its middle, metres. */
const GROVE_REACH = 13;
const AROUND = Array.from(
  { length: 8 },
  (_, i) => [Math.cos((i * Math.PI) / 4), Math.sin((i * Math.PI) / 4)] as const,
);

/**
 * Height and radius are each a least value and the range added to it: trees are 9 to 19 m high,
 * with a radius of 2.2 to 4 m.
 */
const TREE = { height: [9, 10], radius: [2.2, 1.8], sunk: 0.2 } as const;
const TREE_COLOUR = new Color('#2f5a35');

/** Spots spread over the venue's woods, at most `limit`. */
export function* forestPoints(
  relief: Relief,
  shore: Shoreline,
  blocked: Blocked,
  limit: number,
): Steps<Point[]> {
  // Cover codes count from 1 in the order of `classes`; a class that is not listed gives -1 + 1 =
  // 0, which ends the search below.
  const forest = relief.classes.indexOf('forest') + 1;
  if (!relief.cls || !forest) return [];
  const nodes: number[] = [];
  relief.cls.forEach((found, k) => {
    if (found === forest) nodes.push(k);
  });
  // The nodes are shuffled before the limit applies. Taken in grid order, a low limit would fill
  // the first rows and leave the other woods bare.
  const { share } = makeDraws(SEEDS.forest);
  for (let i = nodes.length - 1; i > 0; i--) {
    const j = Math.floor(share() * (i + 1));
    [nodes[i], nodes[j]] = [nodes[j]!, nodes[i]!];
  }
  yield;

  const spots: Point[] = [];
  for (const k of nodes) {
    if (spots.length >= limit) break;
    const [nodeX, nodeZ] = relief.node(k % relief.nx, Math.floor(k / relief.nx));
    const x = nodeX + (share() - 0.5) * relief.step;
    const z = nodeZ + (share() - 0.5) * relief.step;
    // Tested after the shift of up to half a step, which can carry a spot over a shore, out of the
    // box or into something blocked.
    if (shore.inBox(x, z) && !shore.isWater(x, z) && !blocked(x, z, KEEP_CLEAR)) spots.push([x, z]);
    yield;
  }
  return spots;
}

/** Trees along every shore, at most `limit`, and on the woods' spots. */
export function* treeLine(
  shore: Shoreline,
  clearings: Clearing[],
  blocked: Blocked,
  ground: GroundHeight | null,
  limit: number,
  woods: Point[],
  relief: Relief | null,
): Steps<InstancedMesh[]> {
  // One sequence serves both the spots and the planting, so a change in how many draws shoreSpots
  // takes also alters the size, turn and colour of the trees.
  const draws = makeDraws(SEEDS.line);
  const isBeach = (x: number, z: number) => relief?.classAt(x, z) === 'sand';
  const spots = yield* shoreSpots(shore, clearings, isBeach, blocked, limit, draws);
  for (const spot of woods) spots.push(spot);
  const hasRoom = (x: number, z: number) =>
    AROUND.every(([east, south]) => !shore.isWater(x + east * GROVE_REACH, z + south * GROVE_REACH)) &&
    !blocked(x, z, GROVE_REACH);
  // Where nothing is known about the land, shores are taken to be wooded.
  const isWood = (x: number, z: number) => ['', 'forest'].includes(relief?.classAt(x, z) ?? '');
  return yield* plant(spots, ground, draws, (x, z) => isWood(x, z) && hasRoom(x, z));
}

interface ShoreRing {
  points: Ring;
  /** From the venue's exact land rather than the coarse outline. */
  isExact: boolean;
}

function* shoreSpots(
  shore: Shoreline,
  clearings: Clearing[],
  isBeach: (x: number, z: number) => boolean,
  blocked: Blocked,
  limit: number,
  { share }: Draws,
): Steps<Point[]> {
  const rings = shoreRings(shore);
  const length = rings.reduce((sum, { points }) => sum + lengthOf(points), 0);
  // Long shores get wider gaps so that the limit lasts to the last ring: 40 km with a limit of
  // 1000 gives 40000 / 800 = 50 m. The 0.8 leaves room for uneven draws.
  const spacing = Math.max(LINE.leastSpacing, length / (0.8 * limit));
  const spots: Point[] = [];
  for (const { points, isExact } of rings) {
    for (let i = 0; i + 1 < points.length; i++) {
      const [ax, az] = points[i]!;
      const [bx, bz] = points[i + 1]!;
      const segment = Math.hypot(bx - ax, bz - az);
      if (segment < LINE.shortestSegment) continue;
      // The exact shore replaces the coarse one inside the box, so coarse segments with both ends
      // there are skipped. One that crosses the edge stays, and its spots are sorted singly below.
      if (
        isExact
          ? isBoxEdge(points[i]!, points[i + 1]!, shore.pack!.box)
          : shore.inBox(ax, az) && shore.inBox(bx, bz)
      )
        continue;
      // A unit vector to the right of the way from a to b, with z growing southward: heading east
      // (1, 0) it is (0, 1), south.
      const rightX = -(bz - az) / segment;
      const rightZ = (bx - ax) / segment;
      // Starting at a random share of the spacing gives short segments their due: with 14 m
      // spacing, one of 7 m gets a spot about half the time. Later gaps average one spacing.
      for (let d = share() * spacing; d < segment; d += spacing * (0.6 + 0.8 * share())) {
        // Squaring crowds the trees towards the water: a share of 0.5 gives 6 + 160 × 0.25 = 46 m,
        // not 86 m.
        const inland = LINE.nearest + LINE.depth * share() ** 2;
        // Both sides are tried, so it doesn't matter which way a ring runs. Water or a blocked
        // place leads on to the other side; a clearing, a beach or too great a distance gives the
        // spot up.
        for (const side of [inland, -inland]) {
          const x = ax + ((bx - ax) * d) / segment + rightX * side;
          const z = az + ((bz - az) * d) / segment + rightZ * side;
          // Past the box's edge nothing tells the exact shore's land from its sea.
          if (shore.isWater(x, z) || isExact !== shore.inBox(x, z)) continue;
          if (clearings.some((clearing) => Math.hypot(clearing.x - x, clearing.z - z) < clearing.radius))
            break;
          if (blocked(x, z, KEEP_CLEAR)) continue;
          if (Math.hypot(x, z) <= LINE.farthest && !isBeach(x, z)) spots.push([x, z]);
          break;
        }
        if (spots.length >= limit) return spots;
        yield;
      }
    }
    yield;
  }
  return spots;
}

/**
 * Walking a ring takes pairs of neighbouring points, so the pack's rings get their first point
 * again at the end. Coarse rings are used as they come.
 */
function shoreRings({ coarse, pack }: Shoreline): ShoreRing[] {
  const ringsOf = (polys: Shoreline['coarse']) => polys.flatMap(({ outer, holes }) => [outer, ...holes]);
  return [
    ...ringsOf(coarse).map((points) => ({ points, isExact: false })),
    ...ringsOf(pack?.polys ?? []).map((points) => ({ points: [...points, points[0]!], isExact: true })),
  ];
}

function lengthOf(points: Ring): number {
  let length = 0;
  for (let i = 0; i + 1 < points.length; i++) {
    length += Math.hypot(points[i + 1]![0] - points[i]![0], points[i + 1]![1] - points[i]![1]);
  }
  return length;
}

function* plant(
  spots: Point[],
  ground: GroundHeight | null,
  { share }: Draws,
  isGrove: (x: number, z: number) => boolean,
): Steps<InstancedMesh[]> {
  const trees = new Planting();
  const groves = new Planting();
  const up = new Vector3(0, 1, 0);
  // These are reused for every spot, which works because Planting copies the matrix elements and
  // colour values out at once.
  const place = new Vector3();
  const turn = new Quaternion();
  const size = new Vector3();
  const colour = new Color();
  for (const [x, z] of spots) {
    const height = TREE.height[0] + TREE.height[1] * share();
    const radius = TREE.radius[0] + TREE.radius[1] * share();
    turn.setFromAxisAngle(up, 6.28 * share());
    const hue = (share() - 0.5) * 0.04;
    const saturation = (share() - 0.5) * 0.1;
    colour.copy(TREE_COLOUR).offsetHSL(hue, saturation, (share() - 0.5) * 0.08);
    // The foot goes a little below the ground, so that it doesn't hover on the lower side of a
    // slope; without a ground function the land counts as level.
    place.set(x, LAND_Y - TREE.sunk + (ground?.(x, z) ?? 0), z);
    const planting = isGrove(x, z) ? groves : trees;
    planting.add(new Matrix4().compose(place, turn, size.set(radius, height, radius)), colour);
    yield;
  }
  return [trees.mesh('trees', treeShape()), groves.mesh('groves', groveShape())].filter(
    (mesh) => mesh !== null,
  );
}
