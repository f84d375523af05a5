import type { Rng } from '#base/rng';
import type { IsWater } from './air';
import type { BoatClass, VmgAngles } from './classes';
import type { BoatProgress, Course } from './course';
import type { Penalty, RuleBoat } from './rules';
import type { BoatState } from './sailing';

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

type AiMode = 'hold' | 'wait' | 'go' | 'slow' | 'back' | 'race' | 'done';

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
  /** When it began to gather speed in its penalty turn, and for the tack now wanted. */
  penHoldFrom?: number;
  buildFrom?: number;
  ironsT: number;
  unstick: boolean;
  build?: boolean;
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
