/*
 * Fills the bench with made-up boats whose poses are calculated from the time alone, with no
 * recorded tracks. The subject builds a roster, hands it to a `Fleet` together with a track
 * source, and returns the update that moves the boats, then the chasing camera, then the labels.
 * It also puts the fleet on `window`, where other subjects find it.
 */
import { angDiff, wrap360 } from '#base/geo';
import { PALETTE } from '#session/roster';
import type { ModelKey, Pose, RosterEntry } from '#session/types';
import { Fleet, type FleetBoat, type TrackSource } from '#world/fleet/boats';
import type { View } from '#world/scene/scene';
import type { Subject } from './subjects';

/** Metres between neighbours at the start, and how the crowd thins out. */
const SPACING = 9;
const BOATS_ABREAST = 10;
/**
 * Seconds on one tack; a full zigzag takes two legs, 50 s.
 */
const LEG_S = 25;
/**
 * Seconds that a turn from one tack to the other takes, at the start of each leg.
 */
const TACK_S = 4;
const SPEED = 2.1;
const KEY_BOATS: ModelKey[] = ['optimist', 'ilca', 'keelboat', 'motorboat', 'buoy'];

declare global {
  // Subjects such as `seat`, `tails` and `layers` look for this in each frame and do nothing until
  // it is there. It is set after `load` and `myId`, because they read `myId` at once.
  interface Window {
    fleet?: Fleet;
  }
}

/** fleet=60: a crowd at the origin, sailing to the wind and back on both tacks; course=180 (degrees from the wind)
 *  sends it elsewhere, chase=8,30 puts the camera 8 m behind the first boat, 30 degrees to its side; classes=1 mixes all classes, labels=0 hides the names, and boatlod picks the detail. */
export const fleet: Subject = async (count, { view, keys, wind }) => {
  // Without the key only the first class is used; with it the classes take turns by boat number.
  const classes = keys.has('classes') ? KEY_BOATS : KEY_BOATS.slice(0, 1);
  const roster = Array.from({ length: Number(count) }, (_, i) =>
    rosterEntry(i, classes[i % classes.length]!),
  );
  const boats = new Fleet(
    view,
    roster,
    crowd(roster, wind, Number(keys.get('course') ?? 45)),
    labelContainer(),
  );
  await boats.load();
  // The first boat is the one that the camera chases, so the count must be at least 1.
  boats.myId = roster[0]!.id;
  boats.setLabels(keys.get('labels') !== '0');
  window.fleet = boats;
  const chase = keys.get('chase')?.split(',').map(Number);
  let t = Number(keys.get('t') ?? 5) * 1000;
  return (timeS, dt) => {
    t += dt * 1000;
    // A `t` key holds the boats at that second, while the step and the animation time still go on.
    // The step is capped at a quarter of a second, so a long pause doesn't arrive as one big jump.
    boats.update(keys.has('t') ? Number(keys.get('t')) * 1000 : t, Math.min(dt, 0.25), wind, timeS);
    if (chase) follow(boats.get(boats.myId!)!, view, chase);
    // `follow` has just moved the camera, and the labels are placed through its matrices, which
    // would otherwise be those of the last frame.
    view.camera.updateMatrixWorld();
    boats.updateLabels(view.camera, innerWidth, innerHeight, null);
  };
};

function follow({ root, hdg }: FleetBoat, { camera }: View, [distance = 8, aside = 0]: number[]): void {
  // A compass bearing from boat to camera. Heading 0 with 20 aside gives 200 degrees, which at 10
  // m is 3.4 m west and 9.4 m south; z grows southwards, hence the minus below.
  const behind = (((hdg ?? 0) + 180 + aside) * Math.PI) / 180;
  camera.position.copy(root.position);
  camera.position.x += distance * Math.sin(behind);
  camera.position.y = 1 + distance / 5;
  camera.position.z -= distance * Math.cos(behind);
  camera.lookAt(root.position.x, 1, root.position.z);
}

/** Everybody zigzags around a place of their own. */
function crowd(roster: RosterEntry[], wind: { twd: number; mps: number }, offWind: number): TrackSource {
  const numbers = new Map(roster.map(({ id }, i) => [id, i]));
  return {
    sample(id, t): Pose {
      const i = numbers.get(id)!;
      // Each boat runs 7.3 s ahead of the one before it, so they don't all tack together.
      const seconds = t / 1000 + i * 7.3;
      const legTime = seconds % (2 * LEG_S);
      const side = legTime < LEG_S ? 1 : -1;
      const sinceTack = legTime % LEG_S;
      // The factor climbs from -1 to 1 in the first 4 s of a leg, so the heading starts where the
      // last leg left it. With wind from 225 and 45 off it, a leg on side 1 goes from 180 through
      // 225 to 270.
      const hdg = wrap360(wind.twd + offWind * side * Math.min(1, (2 * sinceTack) / TACK_S - 1));
      // Metres to the right of the wind: out on one leg and back on the next, up to 37 m at 45
      // degrees. Progress along the wind is left out, so the crowd stays in place.
      const across =
        SPEED * (side === 1 ? legTime : 2 * LEG_S - legTime) * Math.sin((offWind * Math.PI) / 180);
      // Differs by boat, from 6.3 to 11.7 m, but not with time, so the rows look uneven without
      // boats drifting.
      const spread = SPACING * (1 + 0.3 * Math.sin(i * 12.9));
      const toWind = (wind.twd * Math.PI) / 180;
      const east = spread * ((i % BOATS_ABREAST) - BOATS_ABREAST / 2) + across * Math.cos(toWind);
      const south = spread * Math.floor(i / BOATS_ABREAST) + across * Math.sin(toWind);
      // The heel takes the opposite sign of this angle and its sine, so it passes through zero as
      // the bow crosses the wind. At 4 m/s and 45 degrees it is 5.7 degrees.
      const awa = angDiff(hdg, wind.twd);
      return {
        x: east,
        z: south,
        hdg,
        cog: hdg,
        sog: SPEED,
        heel: -Math.sign(awa) * Math.min(22, 2 * wind.mps) * Math.sin((Math.abs(awa) * Math.PI) / 180),
        pitch: 1.5,
        att: true,
      };
    },
  };
}

function rosterEntry(i: number, model: ModelKey): RosterEntry {
  const number = String(700 + i * 13);
  return {
    id: `boat-${i}`,
    name: `LTU ${number}`,
    sail: `LTU ${number}`,
    fun: null,
    model,
    role: model === 'motorboat' ? 'coach' : model === 'buoy' ? 'buoy' : 'sailor',
    color: PALETTE[i % PALETTE.length]!,
    crew: { display_name: null, boat_name: null, sail_number: null, source: null },
    photos: 0,
    boatType: model,
    phone: null,
    cut: { own: null, eff: null, auto: false, why: '' },
    start: null,
    cls: model,
  };
}

/**
 * Also used by the map and race subjects. The layer covers the window but lets pointer events
 * through, so drags still reach the canvas.
 */
export function labelContainer(): HTMLElement {
  const style = document.createElement('style');
  style.textContent = `
    #labels { position: fixed; inset: 0; overflow: hidden; pointer-events: none; }`;
  const labels = document.createElement('div');
  labels.id = 'labels';
  document.body.append(style, labels);
  return labels;
}
