/*
 * Gives each boat that the fleet draws a `Crew`, and in each frame hides it, shows it righting the
 * boat or lets it sail. The pumps, scoops and rolls follow after that, from `makeMoves`, which
 * looks up crews in the same map.
 */
import { hypot } from '#base/numbers';
import type { Piece, Stage } from '../piece';
import { isInSight } from '../poses/poses';
import { isInWater } from '../swimmers/swim';
import { Crew } from './crew';
import { farShape } from './far';
import { makeMoves } from './moves';
import { CREWS, fewer } from './seats';

/** Metres from the camera. */
const SEEN = { full: 250, lite: 120 };

/** The people on the boats. */
export function makeCrews(stage: Stage): Piece {
  const { race, fleet, view, lite, wishes } = stage;
  const crews = new Map<string, Crew>();
  // The map is still empty here; moves look into it only when they happen.
  const moves = makeMoves(stage, crews);
  const usual = CREWS[race.cls.model];
  // A copy, so that the shared `CREWS` entry keeps its seats. Shape and crews must get the same
  // plan.
  const plan = { ...usual, seats: lite ? fewer(usual.seats) : usual.seats };
  const shape = farShape(plan);
  const seen = lite ? SEEN.lite : SEEN.full;

  for (const { id, kind } of race.boats) {
    const boat = kind === 'rec' ? null : fleet.get(id);
    if (!boat) continue;
    const crew = new Crew(boat, plan, shape, lite);
    fleet.pool.take(crew.far.root);
    crews.set(id, crew);
  }

  return {
    frame(now, dt) {
      const { boats, cls, me } = now;
      const { position } = view.camera;
      for (const boat of boats) {
        const { id, st } = boat;
        const crew = crews.get(id);
        if (!crew) continue;
        const distance = hypot(st.x - position.x, st.z - position.z);
        // In the view from the helm, the crew would be in the camera's way.
        const isRidden = boat === me && wishes.cam.mode === 'helm';
        // Hiding comes first: a capsized boat shows its crew righting it only if none of these
        // holds.
        if (!isInSight(boat) || distance > seen || isRidden || isInWater(st, cls)) crew.hide();
        else if (st.capsized > 0) crew.right(wishes.timeS);
        else crew.sail(boat, distance, dt, wishes.timeS);
      }
      // After the loop, so that near figures made in this frame already take part in its moves.
      moves.frame(now, dt);
    },
    dispose() {
      for (const crew of crews.values()) {
        fleet.pool.release(crew.far.root);
        crew.dispose();
      }
      // All crews share these two geometries, so they go once, after the last crew.
      shape.body.dispose();
      shape.vest.dispose();
    },
  };
}
