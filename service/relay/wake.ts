import { FLAGS } from '#race/wire/boatstate';

/** One state of a boat, in race seconds and metres. */
export interface Seen {
  /** By the screen that sails it. */
  t: number;
  /** By the relay's clock. */
  at: number;
  x: number;
  z: number;
  /** What the screen says of its progress. */
  leg: number;
  owesTurn: boolean;
}

/** States may come late over a stalled connection: up to this, the time that the screen gives them holds, seconds. */
export const LATE_S = 3;
/** A state may be this far ahead of the relay's clock, as clocks differ a little, seconds. */
const EARLY_S = 0.5;
/** A boat that is pushed off the shore or bumped hops so far, m. */
const HOP_M = 50;

/** A boat's way over the water as far as it can be true: what would take more than `topSpeed` (m/s) is left out until the boat
 *  can have come there. */
export class Wake {
  last: Seen | null = null;
  /** It moved impossibly fast once. */
  isFlagged = false;
  private spare = HOP_M;

  constructor(
    private readonly topSpeed: number,
    /** Length of the start sequence, seconds. Screens that are ready earlier hold their race clock at its beginning. */
    private readonly seq: number,
  ) {}

  /** Null for a state that cannot be. */
  follow([ms, x, z, , , , , leg, flags]: readonly number[], now: number): Seen | null {
    const { last } = this;
    const t = ms! / 1000;
    const seen: Seen = {
      t,
      at: Math.max(t, now - LATE_S),
      x: x! / 10,
      z: z! / 10,
      leg: leg!,
      owesTurn: (flags! & FLAGS.penalty) !== 0,
    };
    if (t > Math.max(now + EARLY_S, -this.seq) || (last && t < last.t)) return null;
    if (last) {
      const seconds = Math.max(t - last.t, seen.at - last.at);
      const left = this.spare + this.topSpeed * seconds - Math.hypot(seen.x - last.x, seen.z - last.z);
      if (left < 0) {
        this.isFlagged = true;
        return null;
      }
      this.spare = Math.min(HOP_M, left);
    }
    this.last = seen;
    return seen;
  }
}
