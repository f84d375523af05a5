/** Records of one recorded or live session, shared by reference between the page's parts.
 *  Times are epoch milliseconds, positions scene metres (x east, z south) unless a field says otherwise. */

import type { FunSlot } from '#texts/funnames';

export interface SailEndCut {
  /** Set for this very boat, or for the session; null: the boat follows the session's. */
  own: number | null;
  /** The cut in force. */
  eff: number | null;
  /** Set by the server's automatic trimming. */
  auto: boolean;
  why: string;
}

export interface SailStartCut {
  own: number | null;
  eff: number | null;
}

export interface SessionMeta {
  start: number;
  /** Grows while the session is live. */
  end: number;
  /** [lat, lon] degrees. */
  center: [number, number] | null;
  name: string;
  status: string;
  idle: boolean;
  lastFix: number | null;
  /** Server clock minus device clock. */
  skew: number;
  cut: SailEndCut;
  startCut: SailStartCut;
}

export type ModelKey = 'optimist' | 'ilca' | 'keelboat' | 'motorboat' | 'buoy';
export type BoatRole = 'sailor' | 'coach' | 'committee' | 'buoy' | 'station';

export interface CrewName {
  display_name: string | null;
  boat_name: string | null;
  sail_number: string | null;
  source: string | null;
}

/** The phone's last report, not its values at the playhead. */
export interface PhoneInfo {
  model: string;
  codename: string;
  /** Screen on. */
  scr: boolean | null;
  /** Percent. */
  battery: number | null;
  tempC: number | null;
  /** The phone's clock against GPS time, ms. */
  clkMs: number | null;
  at: number | null;
}

export interface RosterEntry {
  id: string;
  name: string;
  /** Empty when none or equal to the name. */
  sail: string;
  fun: FunSlot | null;
  model: ModelKey;
  role: BoatRole;
  /** '#rrggbb'. */
  color: string;
  crew: CrewName;
  photos: number;
  boatType: string | null;
  phone: PhoneInfo | null;
  cut: SailEndCut;
  /** Null on a server without start cuts. */
  start: SailStartCut | null;
  /** Class label in the page's language, worked out at each read. */
  readonly cls: string;
  /** The game's exact hull colour and accent. */
  hull?: string;
  accent?: string;
}

export interface HiddenBoat {
  id: string;
  name: string;
  sail: string;
  why: string | null;
  auto: boolean;
}

export interface Roster extends Array<RosterEntry> {
  /** Rows of the answer that are not entries. */
  excluded: number;
  hiddenBoats: HiddenBoat[];
  startSupported: boolean;
}

export interface TrackSample {
  t: number;
  x: number;
  z: number;
  /** m/s */
  sog: number | null;
  /** degrees */
  cog: number | null;
  hdg: number | null;
  /** degrees, starboard down positive */
  heel: number | null;
  /** degrees, bow up positive */
  pitch: number | null;
}

export interface Pose {
  x: number;
  z: number;
  hdg: number | null;
  sog: number | null;
  /** 0 when the boat is not moving. */
  heel: number;
  pitch: number;
  /** The attitude is known. */
  att: boolean;
  cog: number | null;
  /** From the 1 s detail; set by the track store only. */
  fine?: boolean;
  /** The race simulation's own trim; angles in degrees but for the booms (radians, starboard positive). */
  awa?: number;
  aws?: number;
  boom?: number;
  boomSide?: 1 | -1;
  boomSure?: boolean;
  boomWant?: number;
}

/** One fix as the service writes it: [t, lon, lat, sog, cog, heel, pitch, calibrated heel, heading]. */
export type WindowPoint = [number, ...(number | null)[]];

export interface TrackWindow {
  boats: Record<string, WindowPoint[]>;
  step_s?: number;
  /** Boats whose heel and pitch are in the boat's own frame, not the phone's. */
  mount_corrected?: string[];
  /** There once the service has settled the positions; until then `lane_plan_why` is "building". */
  lane_plan?: unknown;
  lane_plan_why?: string;
  to_ms?: number;
}

/** Directions say where the wind comes from. */
export interface WindReading {
  twd: number;
  mps: number | null;
  label: string;
  bucket: number;
  raw: Record<string, unknown>;
  manual?: { twd: number; mps: number | null; from_ms: number | null };
}

/** The direction says where the water flows to. */
export interface CurrentReading {
  dir: number;
  mps: number;
  from_ms: number | null;
}

export interface WavePoint {
  lat: number;
  lon: number;
  hs_m: number;
}

export interface ActivityPiece {
  /** Both ends belong to the piece. */
  t0_ms: number;
  t1_ms: number;
  kind: string;
  source: string;
}

export interface Activity {
  timelines: Record<string, ActivityPiece[]>;
  rules?: Record<string, { distance?: string }>;
}

export interface LineEnd {
  lat?: number;
  lon?: number;
  boat?: string;
}

export interface CourseItems {
  marks: { name: string; lat: number | null; lon: number | null; boat: string | null }[];
  lines: { kind: 'start' | 'finish'; a: LineEnd; b: LineEnd }[];
}

/** One jump or roll of one crew, with the heel measured at 20 Hz inside its window. Sides: +1 starboard, -1 port. */
export interface JumpRecord {
  t0: number;
  t1: number;
  /** The window: from the first heel sample to the last. */
  w0: number;
  w1: number;
  /** ms between heel samples */
  step: number;
  /** degrees */
  h: Float32Array;
  /** The boom's side before and after; null where it is not known. */
  from: 1 | -1 | null;
  to: 1 | -1 | null;
  flip: boolean;
  /** The side that the boat leans to, before and after. */
  heelFrom: 1 | -1;
  heelTo: 1 | -1;
  roll: boolean;
  heelPeak: number | null;
  /** The crew crosses the boat from `c0` to `c1`. */
  c0: number;
  c1: number;
  mid: number;
  peak?: number;
  kind: string | null;
  src: string;
  id: string | number | null;
  state: string | null;
  /** degrees, clockwise positive */
  turn: number | null;
  /** The boom's sides are still to be worked out, by `resolveBoom`. */
  needBoom: boolean;
  /** What brings the measured heel to the track's, degrees. */
  off: number;
  /** The heel was turned around: the phone was worn the wrong way. */
  flipped?: boolean;
}

export type JoltMap = Map<string, JumpRecord[]>;

/** What a confirm popup shows; empty paragraphs are left out. */
export interface ConfirmText {
  title: string;
  body: string[];
  /** The words of the confirming button. */
  ok: string;
}

/** The page's one playback clock, shared by reference and changed in place. */
export interface PlaybackClock {
  /** The moment shown, epoch ms. */
  t: number;
  playing: boolean;
  /** 1, 2, 4, 8 or 16 times. */
  speed: number;
  /** The viewer paused during this visit; playing clears it. */
  userPaused: boolean;
  /** A clip is loading at this moment: the clock keeps playing but does not advance. */
  wait: boolean;
}
