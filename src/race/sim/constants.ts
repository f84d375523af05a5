import type { ClassId } from './types';

/** The fixed step, s. */
export const DT = 1 / 60;
/** The usual start sequence, s. */
export const PRESTART = 30;
/** Time added at the finish for each penalty turn not done, s. */
export const PENALTY_S = 30;
/** Seconds without progress after which a computer sailor is rescued, more firmly each time. */
export const WATCHDOG_S = [40, 90, 150] as const;

/** How open a venue is to waves: 0 a sheltered lake … 1 open water. */
export const WAVES: Readonly<Record<string, number>> = {
  garda: 1,
  brisvane: 0.75,
  kaunas: 0.35,
  trakai: 0.15,
};
export const DEFAULT_WAVES = 0.4;

export interface MarkSize {
  /** Metres; the radius is where a hull touches it. */
  height: number;
  radius: number;
}

export const MARK_SIZE: Readonly<Record<ClassId, MarkSize>> = {
  optimist: { height: 1.0, radius: 0.32 },
  ilca: { height: 1.5, radius: 0.45 },
  platu: { height: 2.0, radius: 0.8 },
};
export const PIN_SIZE: MarkSize = { height: 0.8, radius: 0.3 };
/** Touch radii of an automatic mark and of the committee boat, m. */
export const AUTO_R = 0.6;
export const BOAT_R = 2.6;

export const AI_COLOURS = [
  '#2e86de',
  '#29bf12',
  '#a259ff',
  '#f3a712',
  '#ff6fb5',
  '#17becf',
  '#c0392b',
  '#00a676',
  '#3d5a80',
] as const;
export const AI_HULLS = ['#ffffff', '#e8edf0', '#f4efe2', '#dfe8f0'] as const;
