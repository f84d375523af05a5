import { makeProjector } from '#base/geo';
import { decodeObstacles } from '#base/obstacles';
import type { WaterMap } from '#race/sim/types';
import { makeWaterMap } from '#race/sim/watermap';
import { venueFiles } from '../venues/pack';
import { trakai } from '../venues/towns/trakai';

export interface Lake {
  /** [lat, lon] of the scene's middle, degrees. */
  origin: [number, number];
  map: WaterMap;
}

/** The water of the Trakai venue, as races are sailed on it. */
export function lakeGalve(): Lake {
  const { pack, landmarks } = venueFiles(trakai());
  const [lat, lon] = pack.center;
  const projector = makeProjector(lat, lon);
  const map = makeWaterMap(pack, projector, undefined, decodeObstacles(landmarks, projector));
  if (!map) throw new Error('Trakai has no shore.');
  return { origin: [lat, lon], map };
}
