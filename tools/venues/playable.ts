import { makeProjector } from '#base/geo';
import { decodeObstacles } from '#base/obstacles';
import { CLASS_IDS, classOf } from '#race/sim/classes';
import { layCourse } from '#race/sim/course';
import { lowBridges, makeWaterMap, venueFocus } from '#race/sim/watermap';
import { DRAWN, type VenueFiles } from './pack';

/** A course has to fit in whatever wind a day brings. */
const WINDS = Array.from({ length: 12 }, (_, k) => k * 30);
const FLEET = 10;
const FETCH_STEP = 25;
/** Farther from where its courses belong, metres, a race wouldn't see the place whose name it bears. */
const FARTHEST = 500;

interface Fit {
  classes: string[];
  /** Across the widest open water, metres. */
  fetch: number;
  bridges?: Record<string, string[]>;
  why?: string;
}

/** Which classes find room for a course on each venue: the game's `venues-playable.json`. */
export function playableVenues(venues: VenueFiles[]): object {
  const fits = venues.map((venue) => [venue.entry.id, fitOf(venue)] as const);
  return { made: DRAWN, venues: Object.fromEntries(fits), hidden: {} };
}

function fitOf({ entry, pack, landmarks }: VenueFiles): Fit {
  const proj = makeProjector(...pack.center);
  const map = makeWaterMap(pack, proj, 4, decodeObstacles(landmarks, proj));
  if (!map) return { classes: [], fetch: 0, why: 'no shore in this pack' };
  const focus = venueFocus(entry, proj, map);
  const classes = CLASS_IDS.filter((id) =>
    WINDS.every((twd) => {
      const course = layCourse({ map, cls: classOf(id), seed: 1, twd, focus, nBoats: FLEET });
      const away = course ? Math.hypot(course.origin.x - focus[0], course.origin.z - focus[1]) : 0;
      if (away > FARTHEST) {
        const where = `${Math.round(away)} m from its focus in a wind from ${twd}°`;
        throw new Error(`${entry.id} is badly drawn: ${id} sails ${where}. Widen the water there.`);
      }
      return course;
    }),
  );
  const [x0, z0, x1, z1] = map.box;
  let widest = 0;
  for (let x = x0; x < x1; x += FETCH_STEP) {
    for (let z = z0; z < z1; z += FETCH_STEP) widest = Math.max(widest, map.clearance(x, z));
  }
  const low = CLASS_IDS.map(
    (id) => [id, lowBridges(map.bridges, classOf(id)).map(({ name }) => name)] as const,
  );
  const fit: Fit = { classes, fetch: Math.round(widest * 2) };
  if (low.some(([, names]) => names.length))
    fit.bridges = Object.fromEntries(low.filter(([, names]) => names.length));
  if (!classes.length) fit.why = 'no open water big enough for a course';
  return fit;
}
