/** What keeps a sitting sailor from looking like a statue. */

/** A fixed pseudo-random number in 0..1. */
export function hashT(x: number): number {
  const scattered = Math.sin(12.9898 * x) * 43758.5453;
  return scattered - Math.floor(scattered);
}

/** Smooth in time, −1..1, and different for each phase. */
export function noise(t: number, phase: number): number {
  return (
    0.5 * Math.sin(1.31 * t + phase) +
    0.3 * Math.sin(2.17 * t + 1.7 * phase) +
    0.2 * Math.sin(0.53 * t + 2.3 * phase)
  );
}
