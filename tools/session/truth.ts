/** What truly happened on the water. Whoever sails the fleet makes it; the recorder reads nothing else.
 *  Scene metres about `origin` (x east, z south), compass degrees, m/s, seconds from the recording's start. */

export type Craft = 'optimist' | 'ilca' | 'keelboat' | 'motorboat' | 'buoy';

/** Heels are kept so often a second, everything else once. */
export const HEEL_HZ = 20;

export interface Truth {
  /** [lat, lon] degrees. */
  origin: [number, number];
  /** Whole seconds sailed; every track has one row for each, from 0. */
  seconds: number;
  /** The start gun. */
  gun: number;
  laps: number;
  course: TruthCourse;
  tracks: TruthTrack[];
  /** Tacks and gybes in time order. */
  manoeuvres: TruthManoeuvre[];
  phases: TruthPhase[];
  /** Of the class that the gun was for. */
  races: TruthRace[];
  windAt(x: number, z: number, t: number): TrueWind;
}

/** Boats by id: those that hold a mark or a line end. */
interface TruthCourse {
  windward: string;
  leeward: string;
  pin: string;
  committee: string;
}

export interface TruthTrack {
  boat: string;
  craft: Craft;
  x: Float64Array;
  z: Float64Array;
  heading: Float64Array;
  /** Bow up positive. */
  pitch: Float64Array;
  /** +1 with the wind from starboard, −1 from port, 0 for a craft that does not sail. */
  tack: Int8Array;
  /** Starboard side down positive, `HEEL_HZ` times a second. */
  heel: Float32Array;
}

export interface TruthManoeuvre {
  boat: string;
  kind: 'tack' | 'gybe';
  /** The bow passes the wind, or the boom comes over. */
  t: number;
  /** The boom's side after it: +1 starboard. */
  boomTo: 1 | -1;
  /** When the crew set off across the boat and when it sat down again, unless it stayed where it was. */
  crew: [from: number, to: number] | null;
}

/** What a boat was doing, where it was not simply sailing. */
export interface TruthPhase {
  boat: string;
  kind: 'race' | 'transit' | 'towing' | 'capsized';
  from: number;
  to: number;
}

/** One boat's way round the course. */
export interface TruthRace {
  boat: string;
  /** Over the line at the gun, and when it was behind it again. */
  wasOver: boolean;
  back: number | null;
  started: number | null;
  /** In their order. */
  rounded: number[];
  finished: number | null;
  /** Its result: from the gun, with the time that penalties add. */
  elapsed: number | null;
}

interface TrueWind {
  /** Where it comes from. */
  from: number;
  mps: number;
}
