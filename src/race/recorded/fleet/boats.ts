import type { RecordedBoat, RecordedPose } from '#race/sim/types';
import type { Tracks } from '#session/tracks';
import type { RosterEntry } from '#session/types';
import { poseAt } from './poses';
import { type RosterSplit, shortName } from './roster';

/** What tells a race's time in the recording; a seek moves it. */
export interface RecordingClock {
  /** The moment that race time 0 shows, epoch ms. */
  t0Ms: number;
}

const SCENERY_COLOUR = '#ff7a1a';
const FLEET_HULL = '#ffffff';

/** The recording's boats as a race takes them: all that ever sailed, since a seek may bring back any of them. `marks`
 *  are the buoys that the course has as its marks already. */
export function recordedBoats(
  { fleet, scenery }: RosterSplit,
  tracks: Tracks,
  clock: RecordingClock,
  marks: ReadonlySet<string>,
): RecordedBoat[] {
  const sailed = ({ id }: RosterEntry) => tracks.hasData(id);
  const isMark = ({ id, role }: RosterEntry) => role === 'buoy' && marks.has(id);
  return [
    ...fleet.filter(sailed).map((row) => ({
      ...named(row, tracks, clock),
      sail: row.sail,
      model: row.model === 'ilca' || row.model === 'keelboat' ? row.model : ('optimist' as const),
      color: row.color,
      hull: FLEET_HULL,
      scenery: false,
    })),
    ...scenery
      .filter((row) => sailed(row) && !isMark(row))
      .map((row) => ({
        ...named(row, tracks, clock),
        sail: '',
        model: row.role === 'buoy' ? ('buoy' as const) : ('motorboat' as const),
        color: SCENERY_COLOUR,
        scenery: true,
      })),
  ];
}

function named({ id, name }: RosterEntry, { fine }: Tracks, clock: RecordingClock) {
  // One record for all answers: a race copies each at once.
  const held: RecordedPose = { x: 0, z: 0, hdg: null, heel: 0, pitch: 0, sog: 0 };
  return {
    id: `r:${id}`,
    boatId: id,
    name,
    short: shortName(name),
    pose: (t: number) => poseAt(fine.get(id), clock.t0Ms + t * 1000, held),
  };
}
