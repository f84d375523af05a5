import type { Point } from './point';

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

/**
 * The propulsion judge's memory of one boat. `h…` follows its hike and `r…` its rudder: the last extreme, and the
 * direction it moves in.
 */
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
