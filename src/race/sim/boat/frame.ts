import { exp } from '../exactmath';
import type {
  AutoChoice,
  BoatClass,
  BoatState,
  Crossing,
  RaceEnv,
  StepEvent,
  StepInput,
  WindSample,
} from '../types';
import { type TrimReading, trimReading } from './sail';

/** One physics step under way: its arguments, and what its earlier stages hand to the later ones. */
export interface StepFrame {
  st: BoatState;
  inp: StepInput;
  cls: BoatClass;
  env: RaceEnv;
  dt: number;
  wind: WindSample;
  /** True and apparent wind angle of this step, each signed and unsigned, and the apparent speed. */
  twa: number;
  atwa: number;
  awa: number;
  aw: number;
  aws: number;
  choice: AutoChoice | null;
  /** The tack or gybe counted in this step. */
  crossing: Crossing | null;
  trim: TrimReading;
  /** The crew's distance from the centreline, m, positive to starboard. */
  lever: number;
  /** Heel as the moments left it, unsigned and to leeward, degrees. */
  heel: number;
  heelLee: number;
  /** How much the waves hinder, 0…1. */
  sea: number;
  canSurf: boolean;
  target: number;
}

export function stepFrame(st: BoatState, inp: StepInput, cls: BoatClass, env: RaceEnv): StepFrame {
  return {
    st,
    inp,
    cls,
    env,
    dt: 0,
    wind: { twd: 0, tws: 0, gust: 0 },
    twa: 0,
    atwa: 0,
    awa: 0,
    aw: 0,
    aws: 0,
    choice: null,
    crossing: null,
    trim: trimReading(),
    lever: 0,
    heel: 0,
    heelLee: 0,
    sea: 0,
    canSurf: false,
    target: 0,
  };
}

/** A control's value; absent, or not a number that physics can use, it takes its default. */
export function given(value: number | null | undefined, absent: number): number {
  return Number.isFinite(value) ? (value as number) : absent;
}

/** One step of a value that eases toward a target with a time constant. */
export function ease(value: number, target: number, seconds: number, dt: number): number {
  return value + (target - value) * (1 - exp(-dt / seconds));
}

export function countDown(seconds: number, dt: number): number {
  return Math.max(0, seconds - dt);
}

/** Reports an event that yields to whatever the step has reported already. */
export function mention(st: BoatState, event: StepEvent): void {
  st.event ??= event;
}
