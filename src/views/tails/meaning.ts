import { clamp } from '#base/numbers';
import { spdColor, TACK_COLOURS, tackSide } from '#session/tracks/colors';

/** What a tail's colour says; with "man" the course's flags say it, with "off" there are no tails. */
export type Meaning = 'boat' | 'speed' | 'tack' | 'acc' | 'man' | 'off';

/** The ribbon shader's uMode. */
export const SHADER_MODES: Record<Meaning, number> = { boat: 0, speed: 1, tack: 2, acc: 3, man: 0, off: 0 };

/** Speeds share a colour string by this step, m/s, up to the last one. */
const SPEED_STEP = 0.05;
const TOP_SPEED = 4;

const speedColors: string[] = [];

export function speedCss(mps: number): string {
  const step = Math.round(clamp(mps, 0, TOP_SPEED) / SPEED_STEP);
  speedColors[step] ??= spdColor(step * SPEED_STEP);
  return speedColors[step];
}

export function tackCss(heading: number, twd: number | null): string {
  const side = tackSide(heading < 0 ? null : heading, twd);
  return side === 0 ? TACK_COLOURS.none : side > 0 ? TACK_COLOURS.stb : TACK_COLOURS.port;
}
