import { KN } from '#race/sim/physics';

/** A race time to the tenth: "1:05.3", and before the gun "−0:08.0". */
export function fmtTime(seconds: number | null | undefined): string {
  if (seconds === null || seconds === undefined) return '–';
  const tenths = Math.round(Math.abs(seconds) * 10);
  const sign = seconds < 0 && tenths ? '−' : '';
  return `${sign}${Math.floor(tenths / 600)}:${((tenths % 600) / 10).toFixed(1).padStart(4, '0')}`;
}

/** What is left of a countdown, in whole seconds. */
export function fmtClock(seconds: number): string {
  const left = Math.max(0, Math.ceil(seconds));
  return `${Math.floor(left / 60)}:${String(left % 60).padStart(2, '0')}`;
}

/** A speed, given in m/s. */
export function fmtKnots(speed: number): string {
  return (speed / KN).toFixed(1);
}
