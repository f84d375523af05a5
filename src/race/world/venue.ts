import { makeProjector, type Projector } from '#base/geo';
import { WHILE_WAITING } from '#base/tryagain';
import type { Pair, WaterMap } from '#race/sim/types';
import { makeWaterMap, venueFocus } from '#race/sim/watermap';
import {
  decodeObstacles,
  loadLandmarks,
  loadPack,
  type VenueEntry,
  type VenuePack,
} from '#world/venue/files';
import { buildVenue, type VenueSummary } from '#world/venue/venue';

/** The place a race is sailed at: drawn, and mapped for the simulation. */
export interface WorldVenue {
  id: string;
  entry: VenueEntry;
  /** Its centre is the scene's origin. */
  pack: VenuePack;
  proj: Projector;
  map: WaterMap;
  built: VenueSummary;
  /** The credit to show. */
  attribution: string;
  /** Where courses are laid. */
  focus: Pair;
}

type VenuePlan = Omit<WorldVenue, 'built' | 'attribution'>;

/** There is no session whose water outline could be asked for: the land comes from the pack alone. */
const NO_SESSION = { json: () => Promise.resolve(null as never) };

const CELL = 4;

/** Reads a place's files; throws when it cannot be sailed at. */
export async function planVenue(entry: VenueEntry): Promise<VenuePlan> {
  const [pack, landmarks] = await Promise.all([
    loadPack(entry, WHILE_WAITING),
    loadLandmarks(entry, WHILE_WAITING),
  ]);
  const proj = makeProjector(...pack.center);
  const map = makeWaterMap(pack, proj, CELL, landmarks && decodeObstacles(landmarks, proj));
  if (!map) throw new Error('no shore in this pack');
  return { id: entry.id, entry, pack, proj, map, focus: venueFocus(entry, proj, map) };
}

export async function drawVenue(
  plan: VenuePlan,
  scene: Parameters<typeof buildVenue>[2],
  lite: boolean,
): Promise<WorldVenue> {
  const { entry, pack, proj } = plan;
  const built = await buildVenue(NO_SESSION, proj, scene, pack.center, { lite, entry, pack });
  return { ...plan, built, attribution: built.attribution };
}
