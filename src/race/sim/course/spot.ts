import { mulberry32, subSeed } from '#base/rng';
import type { BoatClass, Pair, Point, WaterMap } from '../types';
import { bridgeDist } from '../watermap';

const SPOT = {
  rows: 15,
  columns: 7,
  /** Room kept above the windward mark and below the gate, m. */
  ends: 30,
  /** Half the width that boats sail in: a share of the leg, or the line and this much beside it, m. */
  width: 0.32,
  besideLine: 25,
  /** Metres and hull lengths to the shore, anywhere on the course and at its marks. */
  shore: { metres: 14, hulls: 3 },
  marks: { metres: 22, hulls: 5 },
  /** Room about the course's middle, in windward legs. */
  middle: 0.3,
  bridgeGap: 5,
  /** Least distance between two places tried, m. */
  step: 20,
  /** Clearance beyond which more is no better, m. */
  ample: 160,
  /** What a metre away from the wanted middle costs in clearance. */
  perMetre: 0.025,
  /** What the seed adds at most, so that not every race is sailed at the one best place. */
  jitter: 12,
};

const JITTERS = 4096;

interface SpotQuery {
  map: WaterMap;
  cls: BoatClass;
  /** 0…1 for the places in the order they are found fit. */
  jitter: Float64Array;
  /** Into the wind and across it. */
  u: Pair;
  c: Pair;
  L: number;
  lineM: number;
  /** Where the gate lies along the wind. */
  gate: number;
  focus: Pair;
}

/** The start line's middle at the best place for a course of this size, or null. */
export function findSpot(query: SpotQuery): Point | null {
  const { map, cls, jitter, u, L, focus } = query;
  const need = Math.max(SPOT.shore.metres, SPOT.shore.hulls * cls.length);
  const markNeed = Math.max(SPOT.marks.metres, SPOT.marks.hulls * cls.length);
  const { box, marks, rowGap } = samplePoints(query);
  const bridgeGap = SPOT.bridgeGap + Math.max(need, rowGap);
  const [x0, z0, x1, z1] = map.box;
  const step = Math.max(SPOT.step, Math.round(L / 10));
  let best: Point | null = null;
  let bestScore = Number.NEGATIVE_INFINITY;
  let scored = 0;
  for (let z = z0 + step / 2; z < z1; z += step) {
    for (let x = x0 + step / 2; x < x1; x += step) {
      const midX = x + 0.5 * L * u[0];
      const midZ = z + 0.5 * L * u[1];
      if (map.clearance(midX, midZ) < SPOT.middle * L) continue;
      const room = leastClearance(map, box, x, z, need);
      if (room < need || leastClearance(map, marks, x, z, markNeed) < markNeed) continue;
      if (nearBridge(map, box, x, z, bridgeGap)) continue;
      const offX = midX - focus[0];
      const offZ = midZ - focus[1];
      const score =
        Math.min(SPOT.ample, room) -
        SPOT.perMetre * Math.sqrt(offX * offX + offZ * offZ) +
        SPOT.jitter * jitter[scored++ % jitter.length]!;
      if (score <= bestScore) continue;
      bestScore = score;
      best = { x, z };
    }
  }
  return best;
}

/** Drawn once for all the sizes that a course is tried at. */
export function drawJitter(seed: number, classId: string): Float64Array {
  return Float64Array.from({ length: JITTERS }, mulberry32(subSeed(seed, `course:${classId}`)));
}

/** Offsets from the line's middle: all over the box that boats sail in, laylines included, and the marks. */
function samplePoints({ u, c, L, lineM, gate }: SpotQuery) {
  const offset = (up: number, right: number): Pair => [up * u[0] + right * c[0], up * u[1] + right * c[1]];
  const foot = gate - SPOT.ends;
  const height = L + SPOT.ends - foot;
  const half = Math.max(SPOT.width * L, lineM / 2 + SPOT.besideLine);
  const box: Pair[] = [];
  for (let row = 0; row < SPOT.rows; row++) {
    for (let column = 0; column < SPOT.columns; column++) {
      const right = ((2 * column) / (SPOT.columns - 1) - 1) * half;
      box.push(offset(foot + (row / (SPOT.rows - 1)) * height, right));
    }
  }
  const marks = [offset(L, 0), offset(gate, 0), offset(0, -lineM / 2), offset(0, lineM / 2)];
  return { box, marks, rowGap: height / (SPOT.rows - 1) };
}

/** Stops at the first point short of the need. */
function leastClearance(map: WaterMap, offsets: Pair[], x: number, z: number, need: number): number {
  let least = Number.POSITIVE_INFINITY;
  for (const [dx, dz] of offsets) {
    least = Math.min(least, map.clearance(x + dx, z + dz));
    if (least < need) break;
  }
  return least;
}

function nearBridge({ bridges }: WaterMap, offsets: Pair[], x: number, z: number, gap: number): boolean {
  if (!bridges?.length) return false;
  return offsets.some(([dx, dz]) => bridges.some((bridge) => bridgeDist(bridge, x + dx, z + dz) < gap));
}
