import type { Projector } from './geo';
import { outlineReader, type Point, type Ring, type StepRing } from './outlines';

/** What stands in a venue's water, in scene metres. */
export interface Obstacles {
  /** Pier decks, breakwaters and moles. */
  solid: Ring[];
  bridges: Bridge[];
}

export interface Bridge {
  /** The landmark it belongs to. */
  id: string;
  name: string;
  style?: string;
  deck?: number;
  /** Metres from the water to the underside, an estimate. */
  clearance?: number;
  width?: number;
  /** The deck's axis. */
  line: [Point, Point];
  piers: Ring[];
  estimated: boolean;
}

/** What is read here of a venue's landmarks file. */
interface ObstacleFile {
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
  line: readonly [Point, Point];
  piers?: readonly StepRing[];
  estimated?: boolean;
}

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
  return {
    solid: entries.flatMap(({ solid = [] }) => solid.map(ring)),
    bridges: entries.flatMap(({ id, bridges = [] }) => bridges.map((entry) => readBridge(id, entry))),
  };
}
