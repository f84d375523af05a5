/*
 * Turns a venue's landmarks file into solid outlines and bridges in the projector's coordinates,
 * and tells how far a point is from a bridge and which bridges stop a mast. Widths and clearances
 * that the file leaves out stay undefined in the decoded bridge; `bridgeDist` and `lowBridges`
 * each decide what that means.
 */
import type { Projector } from '#base/geo';
import { clamp } from './angles';
import { outlineReader, type StepRing } from './outlines';
import type { BoatClass, Bridge, Obstacles, Pair } from './types';

/** What is read here of a venue's landmarks file. */
export interface ObstacleFile {
  center: readonly [lat: number, lon: number];
  landmarks?: readonly ObstacleEntry[];
}

interface ObstacleEntry {
  id: string;
  solid?: readonly StepRing[];
  bridges?: readonly BridgeEntry[];
}

interface BridgeEntry {
  name: string;
  style?: string;
  deck_m?: number;
  clearance_m?: number;
  width_m?: number;
  /** Two plain points, not steps. */
  line: readonly [Pair, Pair];
  piers?: readonly StepRing[];
  estimated?: boolean;
}

/** Width of a deck whose file names none, m. */
const USUAL_WIDTH = 8;

export function decodeObstacles(file: ObstacleFile | null | undefined, projector: Projector): Obstacles {
  const landmarks = file?.landmarks;
  if (!file || !Array.isArray(landmarks)) return { solid: [], bridges: [] };
  const { point, ring } = outlineReader(file.center, projector);
  const readBridge = (id: string, entry: BridgeEntry): Bridge => ({
    id,
    name: entry.name,
    style: entry.style,
    deck: entry.deck_m,
    clearance: entry.clearance_m,
    width: entry.width_m,
    line: [point(...entry.line[0]), point(...entry.line[1])],
    piers: (entry.piers ?? []).map(ring),
    estimated: entry.estimated ?? false,
  });
  const entries: readonly ObstacleEntry[] = landmarks;
  // Solids lose their landmark's id, while bridges keep it, so two bridges of one landmark share
  // an id.
  return {
    solid: entries.flatMap(({ solid = [] }) => solid.map(ring)),
    bridges: entries.flatMap(({ id, bridges = [] }) => bridges.map((entry) => readBridge(id, entry))),
  };
}

/** Metres from a point to a bridge's deck, 0 under it. */
export function bridgeDist({ line: [a, b], width }: Bridge, x: number, z: number): number {
  const dx = b[0] - a[0];
  const dz = b[1] - a[1];
  const length2 = dx * dx + dz * dz;
  // Clamping measures from the nearer end beyond the deck. For a line from (0, 0) to (100, 0)
  // without a width, the point (130, 40) has share 1.3, cut to 1, so it is 50 m off, less 4. A
  // line of no length counts as its first point.
  const share = length2 > 0 ? clamp(((x - a[0]) * dx + (z - a[1]) * dz) / length2, 0, 1) : 0;
  const offX = x - a[0] - share * dx;
  const offZ = z - a[1] - share * dz;
  return Math.max(0, Math.sqrt(offX * offX + offZ * offZ) - (width || USUAL_WIDTH) / 2);
}

/** The bridges that a class's mast does not fit under. */
export function lowBridges(bridges: readonly Bridge[] | undefined, cls: Pick<BoatClass, 'mastH'>): Bridge[] {
  // A bridge without a known clearance counts as passable, and a mast exactly as high as the
  // clearance still fits.
  const fits = ({ clearance }: Bridge) => !Number.isFinite(clearance) || clearance! >= (cls.mastH ?? 0);
  return (bridges ?? []).filter((bridge) => !fits(bridge));
}
