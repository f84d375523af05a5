import type { Vector3 } from 'three';
import { clamp } from '#base/numbers';
import { NU, NV } from '#world/optimist/sail/cloth';

/** A sail's cloth: NV rows from foot to head, each of NU points (x, y, z) from luff to leech, in the frame of the node that
 *  carries it (+y up, −z aft, −x to starboard). The Optimist's own cloth is kept so, and changes as it sails. */
export type Cloth = Float32Array;

/** The cloth's slope at a place is measured between points so far to either side of it, shares of the cloth. */
const NEARBY = 0.04;

const scratchAt = { x: 0, y: 0, z: 0 };
const scratchNext = { x: 0, y: 0, z: 0 };

/** Metres that a sail's luff is long. */
export function luffOf(cloth: Cloth): number {
  const head = (NV - 1) * NU * 3;
  return cloth[head + 1]! - cloth[1]!;
}

/** A place on the cloth where something is tied. */
export class Tie {
  /** How the shares change for each metre aft and up. */
  private readonly aft: { u: number; v: number };
  private readonly up: { u: number; v: number };

  /** `cloth` may be that of any boat of the class. */
  constructor(
    cloth: Cloth,
    private readonly u: number,
    private readonly v: number,
  ) {
    const [yu, zu] = slope(cloth, u, v, NEARBY, 0);
    const [yv, zv] = slope(cloth, u, v, 0, NEARBY);
    const size = yu * zv - yv * zu;
    this.aft = { u: yv / size, v: -yu / size };
    this.up = { u: zv / size, v: -zu / size };
  }

  /** The cloth's point so many metres aft of the tie and above it. */
  drape(cloth: Cloth, aft: number, up: number, result: Vector3): Vector3 {
    const { y, z } = pointAt(cloth, this.u, this.v, scratchAt);
    const u = this.u + aft * this.aft.u + up * this.up.u;
    const v = this.v + aft * this.aft.v + up * this.up.v;
    return result.set(pointAt(cloth, u, v, scratchNext).x, y + up, z - aft);
  }
}

function slope(cloth: Cloth, u: number, v: number, du: number, dv: number): [y: number, z: number] {
  const from = pointAt(cloth, u - du, v - dv, scratchAt);
  const to = pointAt(cloth, u + du, v + dv, scratchNext);
  const run = clamp(u + du, 0, 1) - clamp(u - du, 0, 1) + clamp(v + dv, 0, 1) - clamp(v - dv, 0, 1);
  return [(to.y - from.y) / run, (to.z - from.z) / run];
}

function pointAt(cloth: Cloth, u: number, v: number, result: typeof scratchAt): typeof scratchAt {
  const column = clamp(u, 0, 1) * (NU - 1);
  const row = clamp(v, 0, 1) * (NV - 1);
  const i = Math.min(NU - 2, Math.floor(column));
  const j = Math.min(NV - 2, Math.floor(row));
  const at = (j * NU + i) * 3;
  result.x = between(cloth, at, column - i, row - j);
  result.y = between(cloth, at + 1, column - i, row - j);
  result.z = between(cloth, at + 2, column - i, row - j);
  return result;
}

function between(cloth: Cloth, at: number, across: number, up: number): number {
  const above = at + NU * 3;
  const low = cloth[at]! + (cloth[at + 3]! - cloth[at]!) * across;
  const high = cloth[above]! + (cloth[above + 3]! - cloth[above]!) * across;
  return low + (high - low) * up;
}
