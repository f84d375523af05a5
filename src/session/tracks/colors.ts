import { angDiff } from '#base/geo';
import { clamp } from '#base/numbers';

/** Speed over ground, m/s, to its colour; mixed in between. */
export const SPD_STOPS = [
  [0, '#ff5d5d'],
  [1.2, '#ffd93d'],
  [2.2, '#6bcb77'],
  [3.2, '#43e8d8'],
] as const;

/** Position accuracy: upper bound in metres (it belongs to the band), colour, words. The last is for no value. */
export const ACC_BANDS = [
  [0.35, '#43e8a0', 'cm'],
  [1, '#9fe870', '< 1 m'],
  [3, '#ffce4d', '1–3 m'],
  [8, '#ff9f45', '3–8 m'],
  [Number.POSITIVE_INFINITY, '#ff5d5d', '> 8 m'],
  [null, '#5b7683', 'not measured'],
] as const;

/** Starboard and port as the navigation lights have them. */
export const TACK_COLOURS = { stb: '#2ec27e', port: '#ff6b6b', none: '#9fc0cc' } as const;

export function spdColor(mps: number): string {
  const last = SPD_STOPS.length - 1;
  const above = SPD_STOPS.findIndex(([speed], i) => i > 0 && speed >= mps);
  const upper = SPD_STOPS[above < 0 ? last : above]!;
  const lower = SPD_STOPS[(above < 0 ? last : above) - 1]!;
  const f = clamp((mps - lower[0]) / (upper[0] - lower[0]), 0, 1);
  const from = channels(lower[1]);
  const to = channels(upper[1]);
  return `rgb(${from.map((channel, i) => Math.round(channel + (to[i]! - channel) * f)).join(',')})`;
}

export function accColor(metres: number | null | undefined): string {
  const measured = typeof metres === 'number' && metres >= 0;
  const band = measured && ACC_BANDS.find(([bound]) => bound !== null && bound >= metres);
  return (band || ACC_BANDS[ACC_BANDS.length - 1]!)[1];
}

/** +1 on starboard tack, −1 on port tack, 0 when the heading or the wind is not known. */
export function tackSide(hdg: number | null | undefined, twd: number | null | undefined): 1 | -1 | 0 {
  if (!Number.isFinite(hdg) || !Number.isFinite(twd)) return 0;
  return angDiff(hdg as number, twd as number) >= 0 ? 1 : -1;
}

function channels(hex: string): number[] {
  return [1, 3, 5].map((at) => Number.parseInt(hex.slice(at, at + 2), 16));
}
