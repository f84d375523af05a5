import { clamp, hypot } from '#base/numbers';
import type { BoatClass, BoatState, RaceBoat } from '#race/sim/types';
import type { Piece, Stage } from '../piece';
import { isInSight, planingShare } from '../poses/poses';
import { lightFoam } from '../whitewater';
import { Droplets } from './droplets';

const DEG = Math.PI / 180;
const ROOM = { full: 900, lite: 400 };
/** Metres from the camera. */
const SEEN = { rail: 120, bow: 160 };
/** Droplets a second. */
const MOST_RATE = 240;

/** A lee rail goes under so many degrees before the boat fills or capsizes. */
const RAIL = { beforeWater: 4, beforeCapsize: 18, otherwise: 30, over: 10, strength: 0.5, leastSpeed: 0.6 };
/** The speed under spinnaker from which a keelboat throws spray, and over which it grows, m/s. */
const SPINNAKER = { from: 3.6, over: 1.2, strength: 0.6 };

/** Where and how droplets leave a hull: shares of its length and beam, metres, m/s and seconds. */
const START = { ahead: [0, 0.3], beside: 0.45, height: [0, 0.15] } as const;
const SPEED = { out: [0.8, 2.2], up: [0.8, 1.9], carried: 0.35 } as const;
const LIFE = [0.45, 0.35] as const;

/** A bailer's worth of water over the side. */
const SCOOP = { beside: 0.6, height: 0.45, drops: 14, out: 1.6 };

/** Water in the air: what fast bows and buried rails throw up, and what sailors bail out. */
export function makeSpray({ race, view, lite, services }: Stage): Piece {
  const droplets = new Droplets(lite ? ROOM.lite : ROOM.full);
  const { color } = droplets.points.material;
  const railHeel = railUnder(race.cls);
  const { length, beam } = race.cls;
  view.scene.add(droplets.points);
  let owed = 0;

  /** `side` is 1 to starboard, −1 to port and 0 for both. */
  function throwUp({ x, z, hdg, v }: BoatState, strength: number, side: number, dt: number): void {
    const [sin, cos] = [Math.sin(hdg * DEG), Math.cos(hdg * DEG)];
    const waterY = view.swellAt(x, z);
    for (owed += MOST_RATE * strength * dt; owed >= 1; owed--) {
      const toward = side || (Math.random() < 0.5 ? -1 : 1);
      const ahead = some(START.ahead) * length;
      const beside = toward * START.beside * beam;
      const out = toward * some(SPEED.out);
      const on = SPEED.carried * v;
      droplets.throw(
        x + ahead * sin + beside * cos,
        waterY + some(START.height),
        z - ahead * cos + beside * sin,
        out * cos + on * sin,
        some(SPEED.up),
        out * sin - on * cos,
        some(LIFE),
      );
    }
  }

  function spray({ st }: RaceBoat, cls: BoatClass, dt: number): void {
    const { position } = view.camera;
    const distance = hypot(st.x - position.x, st.z - position.z);
    const buried = Math.abs(st.heel) - railHeel;
    if (buried > 0 && !(st.capsized > 0) && st.v > RAIL.leastSpeed && distance < SEEN.rail) {
      throwUp(st, RAIL.strength * Math.min(1, buried / RAIL.over), Math.sign(st.heel), dt);
    }
    const fast = bowSpray(st, cls);
    if (fast > 0 && distance < SEEN.bow) throwUp(st, fast, 0, dt);
  }

  services.scoop = ({ x, z, hdg, crewSide }) => {
    const side = crewSide >= 0 ? 1 : -1;
    const [east, south] = [side * Math.cos(hdg * DEG), side * Math.sin(hdg * DEG)];
    const height = view.swellAt(x, z) + SCOOP.height;
    for (let i = 0; i < SCOOP.drops; i++) {
      const out = SCOOP.out * (0.7 + 0.6 * Math.random());
      const beside = SCOOP.beside;
      droplets.throw(
        x + beside * east,
        height,
        z + beside * south,
        out * east,
        some(SPEED.up),
        out * south,
        some(LIFE),
      );
    }
  };

  return {
    frame({ boats, cls }, dt) {
      droplets.update(dt);
      lightFoam(color, view);
      if (dt > 0) {
        for (const boat of boats) if (boat.kind !== 'rec' && isInSight(boat)) spray(boat, cls, dt);
      }
    },
    dispose: () => droplets.dispose(),
  };
}

function railUnder({ water, capsize }: BoatClass): number {
  if (water) return water.at - RAIL.beforeWater;
  return capsize ? capsize.at - RAIL.beforeCapsize : RAIL.otherwise;
}

function bowSpray({ v, spin }: BoatState, cls: BoatClass): number {
  const planing = planingShare(cls, v);
  if (planing > 0 || !spin) return planing;
  return SPINNAKER.strength * clamp((v - SPINNAKER.from) / SPINNAKER.over, 0, 1);
}

/** At least the first number, and up to the second more. */
function some([least, more]: readonly [number, number]): number {
  return least + more * Math.random();
}
