/**
 * The records that the modules of the simulation share.
 *
 * Scene metres: x east, z south. Directions are compass degrees, a wind's says where it comes from.
 * Times are race seconds with the gun at 0, speeds m/s. Wind angles are signed, positive with the wind
 * from starboard.
 */
import type { Rng } from '#base/rng';

/** A scene direction or point as [x, z]. */
export type Pair = [x: number, z: number];

export interface Point {
  x: number;
  z: number;
}

// ── Boat classes ────────────────────────────────────────────────────────────────────────────────

export type ClassId = 'optimist' | 'ilca' | 'platu';
export type RigKey = 'ilca7' | 'ilca6' | 'ilca4';
export type RaceFormat = 'quick' | 'full';
export type BoatModel = 'optimist' | 'ilca' | 'keelboat';

export interface Polar {
  /** True wind speeds of the columns, knots. */
  tws: readonly number[];
  /** True wind angles of the rows, degrees, rising from 0 to 180. */
  twa: readonly number[];
  /** Boat speeds in knots: a row per angle, a column per wind speed. */
  kn: readonly (readonly number[])[];
}

/** Everything that makes one class sail differently from another. */
export interface BoatClass {
  id: ClassId;
  model: BoatModel;
  /** Hull length and width, and the mast's top above the water, m. */
  length: number;
  beam: number;
  mastH: number;
  polar: Polar;
  /** True wind angle below which the sail cannot fill, degrees. */
  noGo: number;
  /** Time constants toward a higher and a lower target speed, s. */
  accelS: number;
  decelS: number;
  /** Degrees per second at full helm and `refSpeed` (m/s). */
  turnRate: number;
  refSpeed: number;
  /** Share of the speed lost per radian turned. */
  turnDrag: number;
  /** Rounding up, degrees per second for each degree of heel past the best. */
  helmFromHeel: number;
  /** Boom angle with the sheet fully in and fully out, degrees. */
  boom: readonly [fullyIn: number, fullyOut: number];
  /** Best angle between the sail and the apparent wind, degrees. */
  attack: number;
  /** Sail area in m², and its centre of effort above the board's centre, m. */
  rig: { area: number; ceH: number };
  /** The whole crew's kg, and its metres to windward sitting in, fully hiked and sitting to leeward. */
  crew: { mass: number; yIn: number; yOut: number; yLee: number };
  /** Stiffness in N·m/rad, heel at which the hull's own moment is gone (degrees), roll period (s). */
  stab: { k: number; vanish: number; T: number };
  heel: {
    /** Fastest heel, the band round it without loss, and the excess that halves the speed, degrees. */
    best: number;
    tol: number;
    bad: number;
    /** Base leeway, degrees. */
    lee: number;
    /** Fastest heel in the lightest air, used below a wind speed (m/s), and what it gains. */
    light?: { below: number; heel: number; gain: number };
  };
  /** Seconds in which a full hike spends the crew's strength. */
  stamina?: { hikeS: number };
  /** Water over the rail: from this heel (degrees), per second and 6°, speed lost when full, bailing. */
  water?: { at: number; fill: number; slow: number; bail: number; tap: number };
  /** Heel at which it capsizes (degrees), seconds of an automatic righting, comes up full of water. */
  capsize?: { at: number; rightS: number; swamp: boolean };
  spinnaker?: {
    twa: readonly number[];
    gain: readonly number[];
    /** Factor on the heeling force. */
    heel: number;
    /** Heel past which it broaches (degrees), and for how long (s). */
    broach: number;
    broachS: number;
    hoistS: number;
    dropS: number;
    /** Seconds it stays collapsed after a gybe. */
    gybeS: number;
  };
  /** Boat speed above which the boat planes. */
  planing?: { from: number };
  depower?: boolean;
  /** Share of the heeling force that full de-power removes; 0.35 when absent. */
  depowerK?: number;
  /** The de-power is an on/off action instead of a graded control. */
  depowerToggle?: boolean;
  /** The class has a centreboard that can be raised. */
  board?: boolean;
  /** Wind speed above which waves can be surfed, and the speed gained. */
  surf?: { from: number; gain: number };
  /** Share of the polar speed that a perfect roll tack adds. */
  roll?: { gain: number };
  /** One reef: share of area taken away, share by which the centre of effort sinks, seconds of work. */
  reef?: { area: number; ce: number; s: number };
  /** Windward leg by race format, m. */
  legs?: Record<RaceFormat, number>;
  /** Shortest start line, m. */
  lineMin?: number;
  /** Speed factor of a smaller rig by true wind speed. */
  rigK?: (tws: number) => number;
}

export interface VmgAngle {
  /** Unsigned true wind angle, degrees. */
  twa: number;
  v: number;
  /** Speed made good straight to windward or leeward, never negative. */
  vmg: number;
}

/** A class's best angles in one wind. */
export interface VmgAngles {
  up: VmgAngle;
  down: VmgAngle;
}

// ── Wind and water ──────────────────────────────────────────────────────────────────────────────

export interface WindSample {
  twd: number;
  tws: number;
  /** Signed share: positive in a gust, negative in a lull. */
  gust: number;
}

/**
 * The wind at a scene point and race time. Written into `result` when one is given, so that asking on
 * every step makes no garbage; the answer is then only good until the next call with it.
 */
export type WindAt = (x: number, z: number, t: number, result?: WindSample) => WindSample;

export interface WindOptions {
  twd?: number;
  tws?: number;
  /** Factors on the gusts and lulls, and on the shifts; 0 is honoured. */
  gustK?: number;
  shiftK?: number;
}

export interface GustPatch {
  x: number;
  z: number;
  /** Radius, m. */
  r: number;
  /** Strength now: positive a gust, negative a lull. */
  s: number;
}

export interface WindShifts {
  a1: number;
  p1: number;
  f1: number;
  a2: number;
  p2: number;
  f2: number;
  s: number;
  ps: number;
  fs: number;
  c: number;
}

/** `at` and `patchesNear` work detached from the record. */
export interface WindField {
  seed: number;
  twd0: number;
  tws0: number;
  at: WindAt;
  patchesNear: (x: number, z: number, t: number, radius: number, max?: number) => GustPatch[];
  shifts: WindShifts;
}

export type IsWater = (x: number, z: number) => boolean;

export interface Bridge {
  id: string;
  name: string;
  style?: string;
  deck?: number;
  /** Metres from the water to the underside, an estimate. */
  clearance?: number;
  width?: number;
  line: [Pair, Pair];
  piers: Pair[][];
  estimated: boolean;
}

export interface Obstacles {
  solid: Pair[][];
  bridges: Bridge[];
}

export interface WaterMap {
  box: [x0: number, z0: number, x1: number, z1: number];
  cell: number;
  nx?: number;
  nz?: number;
  waterCells: number;
  bridges?: Bridge[];
  isWater: IsWater;
  /** Metres to the nearest land or the map's edge; 0 on land. */
  clearance: (x: number, z: number) => number;
}

/** What the physics step reads of the world. */
export interface RaceEnv {
  wind: WindAt;
  /** Absent: there is no land. */
  isWater?: IsWater;
  /** Race time of the step being taken. */
  t: number;
  /** 0 a sheltered lake … 1 open water. */
  waves?: number;
}

// ── Sailing one boat ────────────────────────────────────────────────────────────────────────────

/** The controls of one physics step; an absent field has the default given beside it. */
export interface StepInput {
  /** Helm −1…1, positive to starboard [0]. */
  rudder?: number;
  /** 0 in … 1 out [as it is]. */
  sheet?: number;
  /** −1 to leeward, 0 sitting in, 1 fully hiked [0]. */
  hike?: number;
  spin?: boolean;
  autoTrim?: boolean;
  /** Hikes automatically, and sets the de-power unless `depower` is given. */
  autoHike?: boolean;
  autoBail?: boolean;
  autoBoard?: boolean;
  autoRight?: boolean;
  /** 0…1 [0, or automatic]. */
  depower?: number;
  /** The centreboard is wanted up. */
  board?: boolean;
  bail?: boolean;
  /** One scoop, in this step. */
  bailTap?: boolean;
  /** The righting effort on the board, held. */
  right?: boolean;
  /** One stroke of the righting, in this step. */
  rightTap?: boolean;
  /** One pump, in this step. */
  pump?: boolean;
  /** The flatten that ends a roll tack or gybe, in this step. */
  flatten?: boolean;
  /** Automatic hiking rolls the boat through its tacks and gybes. */
  rollAuto?: boolean;
  /** Back the sail. */
  back?: boolean;
  reef?: boolean;
  /** Share of the wind lost to dirty air, 0…0.4 [0], and how far it bends there, degrees [0]. */
  shadow?: number;
  shadowShift?: number;
  /** Added to the wanted sheet and hike [0]. */
  sheetBias?: number;
  hikeBias?: number;
  /** Factor on the target speed [1; 0 counts as absent]. */
  speedK?: number;
}

/** The player's held controls, written by the page and read by every step. */
export interface PlayerControls {
  rudder: number;
  sheet: number;
  hike: number;
  spin: boolean;
  depower: number;
  board: boolean;
  bail: boolean;
  right: boolean;
  reef: boolean;
}

/** A one-shot action of the player, taken by the next step. */
export type Pulse = 'pump' | 'flatten' | 'bail' | 'right';

export type TrimWord = 'good' | 'luff' | 'tight';
export type Crossing = 'tack' | 'gybe';

/** What the automatic sheet, hike and de-power chose. */
export interface AutoChoice {
  sheet: number;
  hike: number;
  depower: number;
  /** The sheet was eased past the best trim to keep the boat on its feet. */
  eased: boolean;
}

/** A roll tack or roll gybe under way. */
export interface RollRecord {
  /** Seconds since the crossing. */
  t: number;
  /** The crew held its side through the crossing. */
  held: boolean;
  /** `t` at which the sail filled on the new side. */
  fill: number | null;
  done: boolean;
}

/** What the last physics step reports, if anything. */
export type StepEvent =
  'tack' | 'gybe' | 'spinUp' | 'spinDown' | 'rollTack' | 'righted' | 'capsize' | 'broach' | 'aground';

/** One boat's physics, changed in place by every step. */
export interface BoatState {
  x: number;
  z: number;
  hdg: number;
  /** Speed along the heading, negative going astern. */
  v: number;
  /** Degrees per second, positive to starboard. */
  yawRate: number;
  rudder: number;
  rudPrev?: number;
  /** Seconds spent aground. */
  grounded: number;
  t: number;

  /** True wind at the boat, dirty air included. */
  twd: number;
  tws: number;
  /** Share of the wind lost to dirty air in this step. */
  shadow?: number;
  twa: number;
  awa: number;
  aws: number;

  auto: AutoChoice | null;
  sheet: number;
  depower: number;
  reef?: number;
  /** The crew is putting the reef in or shaking it out. */
  reefing?: boolean;
  /** The centreboard: 0 down … 1 up. */
  board: number;
  /** Degrees, positive out to starboard. */
  boom: number;
  boomSide: 1 | -1;
  /** Drive of the trim, 0…1. */
  eff: number;
  /** Degrees, positive too loose. */
  trimErr: number;
  trim: TrimWord;

  tacks: number;
  gybes: number;
  lastCross: number;
  lastKind?: Crossing;
  irons: boolean;
  backing?: boolean;

  /** Where the crew's body is: −1 to leeward, 0 sitting in, 1 fully hiked. */
  hike: number;
  /** `hike`, lagged by about 3 s. */
  hikeSlow?: number;
  /** A hike control held through a righting is ignored until it is released. */
  hikeLock?: boolean;
  stamina: number;
  bailing: boolean;
  /** The side the crew sits on: −1 port … +1 starboard. */
  crewSide: number;
  /** Seconds left of the recovery after a righting. */
  recover?: number;

  /** Degrees, positive with the starboard side down. */
  heel: number;
  /** Radians per second. */
  rollRate: number;
  /** Heel past what the class carries without weather helm, in units of its `bad`. */
  helm: number;
  /** Water in the boat, 0…1. */
  water: number;
  /** Seconds since the capsize; 0 upright. */
  capsized: number;
  /** Progress of the righting, 0…1. */
  rec: number;
  recPhase?: 'swim' | 'board' | null;

  spinWant: boolean;
  spinUp: number;
  /** Seconds left of the spinnaker's collapse after a gybe. */
  spinGybe: number;
  /** The spinnaker draws. */
  spin: boolean;
  /** Seconds left of a spinnaker trailing in the water; started by the race. */
  shrimp: number;
  /** Seconds left of a broach. */
  broach: number;

  roll: RollRecord | null;
  /** Quality of the last flatten, 0…1. */
  rollQ?: number;
  /** Share of the polar speed that the last flatten still has to add. */
  rollGain: number;
  /** The swell at the boat, −1…1. */
  wave?: number;
  /** Seconds left of the present surf. */
  surf: number;
  /** Speed that pumps still have to add. */
  kick: number;
  lastPump?: { t: number; starts: boolean };
  planing: boolean;

  event: StepEvent | null;

  /** Bow-up pitch of a boat posed from a recording, degrees; the step leaves it alone. */
  pitch?: number;
}

// ── Course ──────────────────────────────────────────────────────────────────────────────────────

export type MarkKind = 'windward' | 'gate' | 'pin' | 'committee' | 'mark';
export type MarkSide = 'port' | 'stbd';

export interface CourseMark extends Point {
  id: string;
  /** The label drawn beside the mark. */
  name: string;
  kind: MarkKind;
  /** The side it is left on; a recorded session's marks only. */
  side?: MarkSide;
}

/** A mark as hulls meet it. */
export interface SolidMark extends CourseMark {
  /** Metres within which a hull touches it. */
  r: number;
  auto: boolean;
}

export interface CourseLeg {
  kind: 'start' | 'round' | 'gate' | 'gateFinish' | 'finish' | 'free';
  dir: 'up' | 'down' | 'reach';
  /** 'W', 'gate', 'line', 'none' or the key of a recorded session's mark. */
  target: string;
  mark?: string;
  side?: MarkSide;
}

export interface FinishLine {
  a: Point;
  b: Point;
  mid: Point;
}

export interface Course {
  twd: number;
  /** Windward leg, m. */
  L: number;
  lineM: number;
  laps: number;
  fmt: RaceFormat | 'session';
  /** 0 for the quick course, else the laps. */
  lapCode: number | 'session';
  /** The start line's middle. */
  origin: Point;
  /** Unit vectors into the wind, and across it to starboard of that. */
  u: Pair;
  c: Pair;
  marks: Record<string, CourseMark>;
  legs: CourseLeg[];
  /** Metres of each leg along the wind. */
  len: number[];
  alongOf: Record<string, number>;
  gateHalf: number;
  detectR: number;
  zoneR: number;
  /** The course comes from a recorded session. */
  generic?: boolean;
  /** A recorded session's free sail: no legs to sail. */
  free?: boolean;
  finish?: FinishLine | null;
}

/** One boat's progress round the course. */
export interface BoatProgress {
  leg: number;
  gunSeen: boolean;
  /** Over the line at the gun and not yet back. */
  ocs: boolean;
  started: number | null;
  /** Without penalty time. */
  finished: number | null;
  /** Radians swept round the mark, positive in the leg's direction. */
  sweep: number;
  splits: number[];
  wrong: boolean;
}

export type CourseEvent = 'ocs' | 'ocs-clear' | 'started' | 'rounded' | 'wrong-way' | 'finished';

// ── Rules ───────────────────────────────────────────────────────────────────────────────────────

export type RuleKey = 'tacking' | 'port' | 'windward' | 'astern' | 'room' | 'mark' | 'ocs' | 'kinetics';

/** A boat as the racing rules see it. */
export interface RuleBoat extends Point {
  id: string;
  hdg: number;
  twa: number;
  boomSide?: 1 | -1;
  v: number;
  length: number;
  beam: number;
}

export interface RightOfWay {
  giveWay: string;
  standOn: string;
  rule: 'room' | 'tacking' | 'port' | 'windward' | 'astern';
}

/** One owed penalty turn. */
export interface Penalty {
  reason: RuleKey;
  /** Net change of heading since it began, degrees. */
  turned: number;
  tacked: boolean;
  gybed: boolean;
  done: boolean;
}

export type KineticsBreach = 'pump' | 'rock' | 'scull';

/** The propulsion judge's memory of one boat. */
export interface KineticsState {
  pumps: number[];
  lastLegal: number;
  hExt: number;
  hDir: number;
  swings: number[];
  rExt: number;
  rDir: number;
  wags: number[];
  hdgs: [t: number, hdg: number][];
  cool: number;
  n: number;
}

export type KineticsVerdict = { kind: 'pumpOk' } | { kind: 'breach'; what: KineticsBreach; n: number };

// ── Computer sailors ────────────────────────────────────────────────────────────────────────────

export type AiLevel = 'easy' | 'medium' | 'hard';

export interface AiSkill {
  /** Amplitudes of the errors in steering (degrees), sheet and hike. */
  noise: number;
  trim: number;
  hike: number;
  /** Header on which it tacks, degrees. */
  shift: number;
  /** Bound of its layline error, degrees. */
  lay: number;
  /** Seconds after the gun at which it plans to reach the line. */
  late: readonly [low: number, high: number];
  /** Least seconds between two tacks on a beat. */
  cool: number;
  /** Factor on its keep-clear distance, and its look-ahead in seconds. */
  avoid: number;
  look: number;
  /** Share of the polar speed it counts on for the run to the line. */
  perf: number;
}

export type AiMode = 'hold' | 'wait' | 'go' | 'slow' | 'back' | 'race' | 'done';

export interface AiState {
  id: string;
  level: string;
  S: AiSkill;
  /** Where along the line it wants to start, −1 the pin end … 1. */
  slot: number;
  late: number;
  ph: [number, number, number];
  layErr: number;
  r: Rng;
  mode: AiMode;
  meanTwd?: number;
  lastTack: number;
  side: 1 | -1 | 0;
  hd?: number;
  goBack?: boolean;
  waitSheet?: number;
  back?: boolean;
  avoidUntil: number;
  avoidHd?: number;
  avoidId?: string | null;
  brakeUntil?: number;
  hailUntil?: number;
  penDir: 1 | -1 | 0;
  penHold?: boolean;
  ironsT: number;
  unstick: boolean;
  build?: boolean;
  /** Watchdog's memory of the waypoint seen; reset when the sailor forgets its plans. */
  wpSeen?: number;
  flatAt?: number | null;
  waveP?: number;
  pumpT?: number;
}

/** What the race hands a computer sailor on every step. */
export interface AiContext {
  st: BoatState;
  p: BoatProgress;
  course: Course;
  cls: BoatClass;
  t: number;
  gunT: number;
  vmg: VmgAngles;
  isWater?: IsWater;
  penalty?: Penalty | null;
  /** A penalty turn is owed, but a mark is too close to turn. */
  penPause?: boolean;
  /** A decision step, ten times a second. */
  decide: boolean;
  dt?: number;
  /** The other boats at the start of the step; decision steps only. */
  others?: RuleBoat[] | null;
  speedK?: number;
}

// ── Robotic marks ───────────────────────────────────────────────────────────────────────────────

export interface AutoMark extends Point {
  id: string;
  station: Point;
  launch: Point;
  seed: number;
  /** When it sets off. */
  t0: number;
  vx: number;
  vz: number;
  speed: number;
  hdg: number;
  /** How hard its thrusters work, 0…1. */
  thrust: number;
  state: 'idle' | 'moving' | 'holding';
  moving: boolean;
  /** Its light is lit. */
  blink: boolean;
  t?: number;
  /** Holding, its thrusters correct the position. */
  hot: boolean;
  cruise: number;
  ph: number;
  wa: number[];
  wf: number[];
  relay?: boolean;
}

// ── Ghosts ──────────────────────────────────────────────────────────────────────────────────────

export interface GhostMeta {
  venue: string;
  cls: string;
  seed: number;
  /** 0 the quick race, else its laps. */
  laps: number | 'session';
}

export interface GhostTrack {
  x: number[];
  z: number[];
  h: number[];
  heel: number[];
  boom: number[];
}

export interface Ghost extends GhostMeta, GhostTrack {
  /** Samples per second. */
  rate: number;
  t0: number;
  finish: number | null;
  /** The wind text that came with a friend's ghost. */
  wind?: string | null;
}

export interface GhostRecorder extends GhostTrack {
  meta: GhostMeta;
  t0: number | null;
  push: (t: number, st: Pick<BoatState, 'x' | 'z' | 'hdg' | 'heel' | 'boom'>) => void;
}

export interface GhostPose extends Point {
  hdg: number;
  heel: number;
  boom: number;
  ended: boolean;
}

// ── Boats sailed elsewhere ──────────────────────────────────────────────────────────────────────

export interface RemoteBoat {
  id: string;
  sail: string;
  color: string;
  hull?: string;
}

/** One state of a remote boat; `flags` bits: 1 spinnaker up, 2 capsized, 4 over the line. */
export interface RemoteSample extends Point {
  t: number;
  hdg: number;
  heel: number;
  boom: number;
  v: number;
  leg: number;
  flags: number;
}

export interface RecordedPose extends Point {
  hdg: number | null;
  heel: number;
  pitch: number;
  sog: number;
}

export interface RecordedBoat {
  id: string;
  boatId: string;
  name: string;
  short: string;
  sail: string;
  model: BoatModel | 'buoy' | 'motorboat';
  color?: string;
  hull?: string;
  scenery: boolean;
  /** Its pose at a race time, nothing inside a gap of the recording. */
  pose: (t: number) => RecordedPose | null | undefined;
}

// ── The race ────────────────────────────────────────────────────────────────────────────────────

export type RaceMode = 'daily' | 'custom' | 'race' | 'free' | 'starts';
export type Assist = 'easy' | 'sailor';

export interface Spawn extends Point {
  hdg: number;
  v: number;
}

export interface LiveOptions {
  /** The player's place along the start line, −1 the pin end … +1 the committee boat. */
  meSlot?: number;
  /** The computer sailors are sailed on another screen. */
  aiRemote?: boolean;
  remotes?: RemoteBoat[];
}

/** The game's text for a key, with its placeholders filled; the key itself when there is none. */
export type TextCall = (key: string, vars?: Record<string, string | number>) => string;

export interface RaceOptions {
  venue: string;
  map: WaterMap;
  cls?: string;
  rig?: string;
  seed?: number;
  windParams?: string | null;
  wind?: WindField;
  /** Seconds of the start sequence. */
  seq?: number;
  fleetSize?: number;
  mode?: RaceMode;
  nAI?: number;
  level?: AiLevel;
  assist?: Assist;
  player?: { sail?: string; nation?: string; hull?: string; accent?: string };
  fmt?: RaceFormat;
  laps?: number;
  focus?: Pair;
  course?: Course;
  spawn?: Spawn;
  recorded?: RecordedBoat[];
  live?: LiveOptions;
  /** Words the rule that a coaching tip reminds of; without it the rules' own English is used. */
  text?: TextCall;
  /** Tests only: a computer sailor of this level sails the player's boat. */
  autopilot?: AiLevel;
}

export interface RaceBoatStats {
  /** Seconds sailed too loose and too tight, weighted by the drive lost. */
  tLuff: number;
  tTight: number;
  tHeel: number;
  tIrons: number;
  tTired: number;
  /** Metres lost in each measured tack. */
  tackLoss: number[];
  vmgBest: number;
  vmgWin: number[];
  vRing: number[];
  pendingTack: { v: number; lost: number; end: number } | null;
  startDelay: number | null;
  ocs: boolean;
  rules: Partial<Record<RuleKey, number>>;
  capsizes: number;
  rolls: number;
}

export interface WatchdogState {
  /** Fewest metres still to sail seen so far. */
  best: number;
  at: number;
  lvl: 0 | 1 | 2 | 3;
}

export interface RaceBoat {
  id: string;
  kind: 'player' | 'ai' | 'remote' | 'rec';
  sail: string;
  nation?: string;
  color: string;
  hull: string;
  slot?: number;
  st: BoatState;
  ai?: AiState;
  net: { buf: RemoteSample[]; seen: boolean } | null;
  /** A remote boat that left. */
  gone: boolean;
  p: BoatProgress;
  pen: Penalty | null;
  fouls: number;
  yellow: number;
  penDone: number;
  unserved: number;
  wd: WatchdogState;
  speedK: number;
  kin: KineticsState;
  shadow: number;
  shadowShift?: number;
  stats: RaceBoatStats;
  /** With penalty time. */
  finishTime?: number;
  twsSlow?: number;
  reefWant?: boolean;
  scenery?: boolean;
  recSail?: string;
  name?: string;
  model?: RecordedBoat['model'];
  rec?: RecordedBoat;
  /** The recording has no pose at this race time. */
  recOff?: boolean;
}

export interface CoachTip {
  score: number;
  /** A key of the game's string table, and its placeholders' values. */
  key: string;
  vars?: Record<string, string | number>;
}

export interface RaceResult {
  time: number;
  raw: number;
  place: number;
  n: number;
  splits: number[];
  vmgBest: number;
  tacks: number;
  tackLoss: number;
  luff: number;
  tight: number;
  heel: number;
  irons: number;
  fouls: number;
  penDone: number;
  unserved: number;
  added: number;
  startDelay: number | null;
  ocs: boolean;
  rules: Partial<Record<RuleKey, number>>;
  capsizes: number;
  auto: boolean;
  k42: number;
  rolls: number;
  tired: number;
  tips: CoachTip[];
}

/** The verdict on a practice start. */
export interface StartsOutcome {
  starts: true;
  /** Metres below the line at the gun. */
  gunGap: number | null;
  crossed: number | null;
  ocs: boolean;
  v: number;
  along: number;
}

export interface PositionRow {
  b: RaceBoat;
  id: string;
  /** Metres still to sail. */
  rem: number;
  finished: number | null;
  /** Metres behind the leader. */
  gap: number | null;
}

export interface NextTarget extends Point {
  kind: 'up' | 'down';
  what: string;
}

export type RaceEventKind =
  | StepEvent
  | 'reset'
  | 'reseat'
  | 'bridgeLow'
  | 'pushed'
  | 'penaltyDone'
  | 'watchdog'
  | 'ocs'
  | 'ocsClear'
  | 'started'
  | 'rounded'
  | 'lateDrop'
  | 'wrongWay'
  | 'finished'
  | 'bump'
  | 'markMoved'
  | 'pumpOk'
  | 'k42tip'
  | 'yellowFlag'
  | 'penalty'
  | 'foul'
  | 'hailReply'
  | 'keepClear'
  | 'hail'
  | 'startsResult';

/** What an event tells besides its kind; which fields it has depends on the kind. */
export interface RaceEventFields {
  /** Quality of a roll tack, 0…1. */
  q?: number;
  name?: string;
  clearance?: number;
  mast?: number;
  lvl?: number;
  leg?: number;
  gate?: boolean;
  shift?: number;
  what?: KineticsBreach | null;
  rule?: RuleKey;
  victim?: string | null;
  victimMine?: boolean;
  added?: boolean;
  reply?: string;
  hail?: string;
}

export interface RaceEvent extends RaceEventFields {
  kind: RaceEventKind;
  t: number;
  id: string | null;
  mine: boolean;
}
