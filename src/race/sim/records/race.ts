import type { WaterMap, WindField } from './air';
import type { RaceFormat } from './classes';
import type { BoatProgress, Course } from './course';
import type { RecordedBoat, RemoteBoat, RemoteSample } from './elsewhere';
import type { Pair, Point } from './point';
import type { KineticsBreach, KineticsState, Penalty, RuleKey } from './rules';
import type { BoatState, StepEvent } from './sailing';
import type { AiLevel, AiState } from './sailors';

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

/** A rule's line in the player's language. */
export type RuleText = (rule: RuleKey) => string;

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
  live?: LiveOptions | null;
  /** For the coaching tips, which come with their words; without it they name the rule by its key. */
  ruleText?: RuleText;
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
  /** Penalty turns on this leg that have restarted the wait. */
  excused: number;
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
  /** Of a remote boat. `slip`: how far it is still drawn from where its states put it. */
  net: { buf: RemoteSample[]; seen: boolean; slip: Pick<BoatState, 'x' | 'z' | 'hdg'> } | null;
  /** A remote boat that left. */
  gone: boolean;
  p: BoatProgress;
  /** The place at which its progress was last worked out; collisions may have moved the boat since. */
  countedAt: Point;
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
  /** Null while penalty time runs in which boats behind may still come in ahead; "placed" tells of its end. */
  place: number | null;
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
  /** Breaches of rule 42: moving the boat by pumping, rocking or sculling. */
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
  | 'placed'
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
