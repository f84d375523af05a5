import { readFile } from 'node:fs/promises';
import { join } from 'node:path';

/** One recorded session as it lies in the data folder. All its times are ms from its start, so that the
 *  same recording can be last summer's or be on the water right now. Fields are named as the routes send them. */
export interface Recording {
  length_ms: number;
  /** Before 0 when a session that began earlier was merged in. */
  from_ms?: number;
  venue: string;
  /** [lat, lon] degrees. */
  center: [number, number];
  boats: RecordedBoat[];
  /** Sent as it is, but for the marks' boats, whose ids some readers may not know. */
  course: { marks: CourseMark[]; sequence: string[]; laps: number };
  /** The boats that hold the start line's ends. */
  line: { a: LineEnd; b: LineEnd };
  /** `boats`: how each of them got round the course. */
  race: { gun_ms: number; seq_min: number; boats: Record<string, SailedRace> };
  rules: Record<string, { distance: 'counted' | 'excluded' }>;
  timelines: Record<string, Piece[]>;
  stations: WindStation[];
  waves: { lat: number; lon: number; hs_m: number }[];
  fleet_wind: FleetWind[];
  fixes: Record<string, Fix[]>;
  jolts: JoltRow[];
  photos?: Photo[];
  clips?: FilmedClip[];
}

export interface RecordedBoat {
  boat_id: string;
  role: string;
  /** The rest of the boat's row, sent as it is. */
  row: Record<string, unknown>;
  /** The phone's mount is known, so heel and pitch are in the boat's frame. */
  mounted: boolean;
  /** How its positions were worked out. */
  algo: string;
  /** An end of sailing that was found automatically. */
  trimmed: { at_ms: number; why: string } | null;
}

export interface CourseMark {
  id: string;
  name: string;
  kind: string;
  boat_id: string;
  lat: number;
  lon: number;
  rounding: 'port' | 'stbd';
}

export interface SailedRace {
  /** Over the line at the gun, and when it was behind it again. */
  ocs: { back_ms: number | null } | null;
  started_ms: number | null;
  rounded_ms: number[];
  /** The official time counts from the gun and includes what penalties add. */
  finish: { at_ms: number; elapsed_ms: number } | null;
}

export interface LineEnd {
  boat: string;
  lat: number;
  lon: number;
}

export interface Piece {
  t0_ms: number;
  t1_ms: number;
  kind: string;
  source: string;
}

export interface WindStation {
  station_id: string;
  name: string;
  lat: number;
  lon: number;
  /** [time, direction from, m/s] */
  readings: [number, number, number][];
}

/** What the boats' own tacks tell of the wind over the minutes before a moment. */
export interface FleetWind {
  at_ms: number;
  wind: number;
  conf: number;
  n_boats: number;
}

/** [t, lon, lat, sog, cog, heel, pitch, calibrated heel, heading, estimated position error in metres] */
export type Fix = [number, number, number, ...(number | null)[]];
export const FIX_TIME = 0;
export const FIX_SPEED = 3;
/** Kept for the accuracy routes; the track routes do not send it. */
export const FIX_ERROR = 9;

/** A picture taken on a boat: a JPEG among the session's photos. */
export interface Photo {
  boat: string;
  t_ms: number;
  file: string;
}

/** A video filmed on a boat, and where its camera was. */
export interface FilmedClip {
  name: string;
  boat: string;
  t_ms: number;
  dur_s: number;
  hfov_deg: number;
  w: number;
  h: number;
  /** Seconds of the clip. */
  whistles: readonly number[];
  /** [second, lat, lon, bearing, elevation, roll, confidence] */
  samples: number[][];
}

/** How one boat's crew crossed it in tacks and gybes, and when it rolled over, each with the heel about it at 20 Hz. */
export interface JoltRow {
  boat: string;
  jumps: Jump[];
  heel20: { t0_ms: number; h: number[] }[];
}

export interface Jump {
  t0_ms: number;
  t1_ms: number;
  kind: string;
  boom_from?: 'port' | 'starboard';
  boom_to?: 'port' | 'starboard';
  from_side: 'port' | 'starboard';
  to_side: 'port' | 'starboard';
  turn_deg: number;
  peak_rate_dps: number;
  heel_peak?: number;
}

/** A recording's files: the tracks and jolts lie apart from the small rest. */
export const recordingFiles = { session: 'session.json', fixes: 'tracks.json', jolts: 'jolts.json' } as const;

export async function readRecording(dataDir: string): Promise<Recording> {
  const [session, fixes, jolts] = await Promise.all(
    Object.values(recordingFiles).map(async (name) =>
      JSON.parse(await readFile(join(dataDir, name), 'utf8')),
    ),
  );
  return { ...session, fixes, jolts };
}
