import { hypot } from '#base/numbers';
import type { Race } from '#race/sim/race';
import type { BoatState } from '#race/sim/types';
import type { FleetBoat } from '#world/fleet/boats';
import { makePerson, type Person, posePerson, raisePerson } from '#world/optimist/optimist';
import type { Piece, Stage } from '../piece';
import { isInWater, swimmerAt } from './swim';

const DETAIL = 0.45;
/** Metres from the camera. */
const SEEN = 150;
/** How deep the hips are, and how the waves move the body; metres and radians. */
const FLOAT = { depth: 0.34, bob: 0.05, sway: 0.08 };
const STROKE = { lean: 0.05, hips: 0.3, radPerS: 4 };

const scratchPlace = { x: 0, z: 0 };
const scratchOptions = { dt: 0, helmSide: 1 };

/** Sailors in the water beside their capsized boats. */
export function makeSwimmers({ race, fleet, view, wishes }: Stage): Piece | null {
  if (!race.cls.capsize) return null;
  /** Of every boat that has capsized so far. */
  const swimmers = new Map<string, Person>();

  function swimmerOf({ info: { id, color } }: FleetBoat): Person {
    let swimmer = swimmers.get(id);
    if (!swimmer) {
      swimmer = makePerson({ vest: color, number: swimmers.size, q: DETAIL });
      swimmers.set(id, swimmer);
      view.scene.add(swimmer.root);
    }
    return swimmer;
  }

  function swim(swimmer: Person, st: BoatState, cls: Race['cls']): void {
    const { root, number } = swimmer;
    const { timeS } = wishes;
    const { x, z } = swimmerAt(st, cls, scratchPlace);
    const bob = FLOAT.bob * Math.sin(2.3 * timeS + number);
    root.position.set(x, view.swellAt(x, z) - FLOAT.depth + bob, z);
    // The figure faces its own −x.
    root.rotation.y = Math.atan2(st.x - x, st.z - z) + Math.PI / 2;
    root.rotation.z = FLOAT.sway * Math.sin(1.7 * timeS + number);
    posePerson(swimmer, 0, 0, STROKE.lean, timeS + number, scratchOptions);
    raisePerson(swimmer, STROKE.hips, 0.5 + 0.5 * Math.sin(STROKE.radPerS * timeS + number), timeS);
  }

  return {
    frame({ boats, cls }) {
      const { position } = view.camera;
      for (const { id, kind, st } of boats) {
        const swims = kind !== 'rec' && isInWater(st, cls);
        const known = swimmers.get(id);
        if (known) known.root.visible = false;
        const boat = swims ? fleet.get(id) : null;
        if (!boat?.visible) continue;
        // The fleet seats its own sailor again in every frame.
        if (boat.hi?.helm) boat.hi.helm.visible = false;
        if (boat.mid) boat.mid.helm.visible = false;
        if (hypot(st.x - position.x, st.z - position.z) > SEEN) continue;
        const swimmer = swimmerOf(boat);
        swimmer.root.visible = true;
        swim(swimmer, st, cls);
      }
    },
    dispose() {
      for (const swimmer of swimmers.values()) {
        swimmer.root.removeFromParent();
        swimmer.dispose();
      }
    },
  };
}
