import { ILCA_RIGS } from '#race/sim/classes';
import type { Piece, Stage } from './piece';

/** Share of the luff that a reef takes. */
const REEFED = 0.2;

/** Sails of their true size: a dinghy's smaller rig, a keelboat's reef. */
export function makeRigs({ race, fleet }: Stage): Piece | null {
  const { cls } = race;
  const size = cls.id === 'ilca' ? Math.sqrt(cls.rig.area / ILCA_RIGS.ilca7.area) : 1;
  if (size === 1 && !cls.reef) return null;
  return {
    frame({ boats }) {
      for (const { id, kind, st } of boats) {
        const sail = kind === 'rec' ? null : fleet.get(id)?.sail;
        sail?.scale.set(size, size * (1 - REEFED * (cls.reef ? (st.reef ?? 0) : 0)), size);
      }
    },
    dispose() {},
  };
}
