import type { ClassId } from '../types';

interface MarkSize {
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
