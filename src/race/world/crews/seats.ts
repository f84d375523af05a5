import type { BoatModel } from '#race/sim/types';

/** Where a boat's crew sits. Metres in the boat's frame. */
export interface CrewPlan {
  /** Of a grown-up against the Optimist's sailor. */
  size: number;
  /** Along the boat, the helmsman's first. */
  seats: readonly number[];
  /** Off the centreline: sitting in, and fully hiked. */
  x: { in: number; out: number };
  /** On the side deck. */
  y: number;
  /** Seen from near, the boat has a sailor of its own. */
  hasOwn?: boolean;
  /** How much lower the crew is as it comes across the cockpit. */
  step: number;
}

export const CREWS: Readonly<Record<BoatModel, CrewPlan>> = {
  optimist: { size: 1, seats: [-0.52], x: { in: 0.42, out: 0.47 }, y: 0.29, step: 0.1, hasOwn: true },
  ilca: { size: 1.2, seats: [-0.5], x: { in: 0.42, out: 0.62 }, y: 0.36, step: 0.05 },
  keelboat: {
    size: 1.15,
    seats: [-2.75, -2.25, -1.8, -1.4, -0.85],
    x: { in: 0.92, out: 1.17 },
    y: 0.93,
    step: 0.24,
  },
};

/** Every other one of a larger crew, for phones. */
export function fewer(seats: readonly number[]): readonly number[] {
  return seats.filter((_, i) => i % 2 === 0);
}
