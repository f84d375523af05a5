import type { Race } from '#race/sim/race';
import type { RaceBoat } from '#race/sim/types';
import type { Piece, Stage } from '../piece';
import { Crew } from './crew';
import { CREWS } from './seats';

/** Metres from the camera. */
const SEEN = { full: 95, lite: 55 };

export function makeCrews({ race, fleet, view, lite, wishes }: Stage): Piece | null {
  const plan = CREWS[race.cls.model];
  const crews = new Map<string, Crew>();
  for (const { id, kind } of race.boats) {
    const boat = fleet.get(id);
    if (plan && boat && kind !== 'rec') crews.set(id, new Crew(boat, plan, lite));
  }
  const seen = lite ? SEEN.lite : SEEN.full;

  return {
    frame({ boats }: Race, dt: number) {
      for (const { id, st } of boats as RaceBoat[]) {
        const crew = crews.get(id);
        if (!crew) continue;
        const { position } = view.camera;
        const isShown = Math.hypot(st.x - position.x, st.z - position.z) < seen && !(st.capsized > 0);
        crew.show(isShown);
        if (isShown) crew.sail(st, st.hike, dt, wishes.timeS);
      }
    },
    dispose() {
      for (const crew of crews.values()) crew.dispose();
    },
  };
}
