/** Seconds that one blast lasts. */
export const BLAST_S = 0.9;

/** A ball whistle over a little wind, as a source of ffmpeg's. */
export function whistleSound(moments: readonly number[]): string {
  const blows = moments.map((at) => `between(t,${at},${at + BLAST_S})`).join('+') || '0';
  // The ball shuts the hole some thirty times a second.
  const whistle = `0.35*(${blows})*sin(2*PI*2900*t+9*sin(2*PI*31*t))*(0.65+0.35*sin(2*PI*31*t))`;
  return `aevalsrc='${whistle}+0.015*(random(0)-0.5)':s=32000:c=mono`;
}
