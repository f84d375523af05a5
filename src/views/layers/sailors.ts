import { activityAt } from '#session/activity';
import type { Activity, ModelKey } from '#session/types';
import type { FleetBoat } from '#world/fleet/boats';
import { type Gap, gapAlongWind } from './layermath';

const USUAL_CLASS: ModelKey = 'ilca';

/** The class that most sailors sail; the first one met wins a tie. */
export function commonClass(boats: Iterable<FleetBoat>): ModelKey {
  const counts = new Map<ModelKey, number>();
  for (const { info } of boats) {
    if (info.role === 'sailor') counts.set(info.model, (counts.get(info.model) ?? 0) + 1);
  }
  let most: ModelKey | undefined;
  for (const [model, count] of counts) if (!most || count > counts.get(most)!) most = model;
  return most ?? USUAL_CLASS;
}

/** My boat's place among those that race at the moment, or among all sailors while fewer than two race. */
export function gapInFleet(
  boats: Iterable<FleetBoat>,
  activity: Activity | null,
  t: number,
  twd: number,
  myId: string | null,
  isUpwind: boolean,
): Gap | null {
  const sailors = Array.from(boats).filter((b) => b.visible && b.info.role === 'sailor');
  const racers = sailors.filter((b) => activityAt(activity, b.info.id, t)?.kind === 'race');
  const points = (racers.length > 1 ? racers : sailors).map(({ info, root }) => ({
    id: info.id,
    x: root.position.x,
    z: root.position.z,
  }));
  return gapAlongWind(twd, points, myId, isUpwind);
}
