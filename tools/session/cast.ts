import type { ClassId } from '#race/sim/types';
import type { Craft } from './truth';

/** Everybody on the water, in the order in which the roster lists them. */
export interface Cast {
  optimists: string[];
  /** Boats of other classes. `after`: their own gun; `lineFree`: when they may come to the line. Both are seconds after
   *  the Optimists' gun. */
  guests: { id: string; craft: 'ilca' | 'keelboat'; cls: ClassId; after: number; lineFree: number }[];
  coach: string;
  committee: string;
  marks: { windward: string; leeward: string; pin: string };
}

export const sampleCast: Cast = {
  optimists: [
    'ltu-755',
    'ltu-812',
    'ltu-640',
    'ltu-903',
    'ltu-771',
    'ltu-588',
    'lat-214',
    'ltu-866',
    'pol-2041',
    'ltu-702',
    'quiet-harbour-17',
    'ltu-919',
  ],
  guests: [
    { id: 'ltu-218044', craft: 'ilca', cls: 'ilca', after: 240, lineFree: 15 },
    { id: 'galve-25', craft: 'keelboat', cls: 'platu', after: 480, lineFree: 250 },
  ],
  coach: 'coach-1',
  committee: 'committee-1',
  marks: { windward: 'robot-1', leeward: 'robot-2', pin: 'robot-3' },
};

export function craftOf(cast: Cast, boat: string): Craft {
  if (boat === cast.coach || boat === cast.committee) return 'motorboat';
  if (Object.values(cast.marks).includes(boat)) return 'buoy';
  return cast.guests.find((guest) => guest.id === boat)?.craft ?? 'optimist';
}

export function everybody(cast: Cast): string[] {
  return [
    ...cast.optimists,
    ...cast.guests.map((guest) => guest.id),
    cast.coach,
    cast.committee,
    ...Object.values(cast.marks),
  ];
}
