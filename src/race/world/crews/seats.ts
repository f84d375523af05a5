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

/** Small differences between the sailors of a crew, by their seat: size against the others, how much further out they
 *  lean (a share of the whole way), and how far they turn toward the bow (radians). */
export const HABITS = [
  { size: 1, lean: 0, turn: 0 },
  { size: 0.92, lean: -0.16, turn: 0.38 },
  { size: 1.06, lean: 0.1, turn: 0.12 },
  { size: 0.96, lean: -0.05, turn: -0.24 },
  { size: 0.89, lean: 0.14, turn: 0.5 },
] as const;

/** Every other one of a larger crew, for phones. */
export function fewer(seats: readonly number[]): readonly number[] {
  return seats.filter((_, i) => i % 2 === 0);
}
