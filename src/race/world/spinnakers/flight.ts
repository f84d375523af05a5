import { MathUtils, Vector3 } from 'three';
import { clamp, smooth } from '#base/numbers';
import type { BoatState } from '#race/sim/types';
import { CLEW } from './cloth';

const { lerp } = MathUtils;
const DEG = Math.PI / 180;

/** Metres in the boat's frame, seconds and degrees; shares are of the hoist. */
const KITE = {
  shownFrom: 0.02,
  /** It goes up as a streak and fills from then on. */
  fillsFrom: 0.3,
  foot: 1,
  luff: 8.3,
  /** Just before the forestay. */
  headZ: 0.96,
  width: { streak: 0.35, full: 1.95 },
  depth: { streak: 0.3, full: 1.9 },
  /** Share left of it while a gybe has it collapsed. */
  collapsed: 0.55,
  /** It takes so long to fill, to collapse and to change sides. */
  settlesS: 0.4,
};
const POLE = { mast: 1.75, z: 0.72, length: 3.4 };
/** The pole goes aft with the apparent wind, and the clew comes forward. */
const TRIM = {
  pole: { tight: 8, square: 38 },
  foot: { tight: 40, square: -5 },
  awa: { tight: 80, square: 160 },
};
/** In the water beside the boat. */
const DRAGGED = { aside: 2.2, height: 0.2, z: 3.4, half: 1.7, length: 3 };

/** Where a spinnaker's corners are in the boat's frame, x to port. */
export interface Flight {
  isShown: boolean;
  /** The pole's side: 1 to port, −1 to starboard, and between them in a gybe. */
  side: number;
  width: number;
  depth: number;
  head: Vector3;
  port: Vector3;
  starboard: Vector3;
  /** From the foot's middle to the cloth's deepest. */
  belly: Vector3;
  mast: Vector3;
  poleEnd: Vector3;
  isDragged: boolean;
}

export function makeFlight(): Flight {
  return {
    isShown: false,
    isDragged: false,
    side: 0,
    width: 0,
    depth: 0,
    head: new Vector3(),
    port: new Vector3(),
    starboard: new Vector3(),
    belly: new Vector3(),
    mast: new Vector3(0, POLE.mast, POLE.z),
    poleEnd: new Vector3(),
  };
}

export function fly(flight: Flight, st: BoatState, dt: number): void {
  const { spinUp, shrimp, spinGybe, boomSide, awa } = st;
  const follow = flight.isShown && !flight.isDragged ? 1 - Math.exp(-dt / KITE.settlesS) : 1;
  flight.isDragged = shrimp > 0;
  flight.isShown = spinUp > KITE.shownFrom || flight.isDragged;
  if (!flight.isShown) return;
  if (flight.isDragged) {
    drag(flight, boomSide);
    return;
  }
  const filled = smooth(KITE.fillsFrom, 1, spinUp) * (spinGybe > 0 ? KITE.collapsed : 1);
  flight.width = lerp(flight.width, KITE.width.streak + KITE.width.full * filled, follow);
  flight.depth = lerp(flight.depth, KITE.depth.streak + KITE.depth.full * filled, follow);
  // It flies from the pole, on the side away from the mainsail.
  flight.side = lerp(flight.side, boomSide, follow);
  flight.head.set(0, KITE.foot + KITE.luff * spinUp, KITE.headZ);
  spread(flight, clamp((Math.abs(awa) - TRIM.awa.tight) / (TRIM.awa.square - TRIM.awa.tight), 0, 1));
}

/** Sets the corners of the foot; `square` is 1 with the wind from astern. */
function spread(flight: Flight, square: number): void {
  const { side, width, depth, port, starboard, belly, poleEnd, mast } = flight;
  const pole = lerp(TRIM.pole.tight, TRIM.pole.square, square) * DEG;
  const foot = lerp(TRIM.foot.tight, TRIM.foot.square, square) * DEG;
  // Worked out for a pole to port; to starboard all is mirrored.
  const tackX = POLE.length * Math.sin(pole);
  const tackZ = POLE.z + POLE.length * Math.cos(pole);
  const clewX = tackX - 2 * CLEW * width * Math.cos(foot);
  const clewZ = tackZ - 2 * CLEW * width * Math.sin(foot);
  const toPort = (1 + side) / 2;
  port.set(lerp(-clewX, tackX, toPort), KITE.foot, lerp(clewZ, tackZ, toPort));
  starboard.set(lerp(-tackX, clewX, toPort), KITE.foot, lerp(tackZ, clewZ, toPort));
  belly.set(starboard.z - port.z, 0, port.x - starboard.x).setLength(depth);
  poleEnd.lerpVectors(mast, side > 0 ? port : starboard, Math.abs(side));
}

function drag(flight: Flight, boomSide: number): void {
  const { port, starboard, head, belly } = flight;
  const { aside, height, z, half, length } = DRAGGED;
  const x = boomSide * aside;
  port.set(x + half, height, z);
  starboard.set(x - half, height, z);
  head.set(x, height, z - length);
  belly.set(0, 0.4, 0.6);
}
