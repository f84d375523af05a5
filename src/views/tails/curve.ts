import { FIELDS, type Slots } from './slots';

interface TrackPlace {
  /** Not a number where the boat had no position. */
  x: number;
  z: number;
}

/** A boat's place at a slot and a fraction of the way to the next one, on the curve that ribbon.vert.glsl draws:
 *  change both together. */
export function placeAt(
  slots: Slots,
  row: number,
  slot: number,
  fraction: number,
  result: TrackPlace,
): TrackPlace {
  const { data } = slots;
  const here = slots.at(slot, row);
  const next = slots.at(slot + 1, row);
  if (!hasPlace(data, here) || (fraction > 0 && !hasPlace(data, next))) {
    result.x = result.z = Number.NaN;
    return result;
  }
  if (fraction === 0) {
    result.x = data[here]!;
    result.z = data[here + 1]!;
    return result;
  }
  const before = slots.at(slot - 1, row);
  const after = slots.at(slot + 2, row);
  const a = hasPlace(data, before) ? before : here;
  const d = hasPlace(data, after) ? after : next;
  result.x = curve(data[a]!, data[here]!, data[next]!, data[d]!, fraction);
  result.z = curve(data[a + 1]!, data[here + 1]!, data[next + 1]!, data[d + 1]!, fraction);
  return result;
}

function hasPlace(data: Float32Array, at: number): boolean {
  return data[at + FIELDS - 2]! > 0;
}

/** Uniform Catmull–Rom from b to c. */
function curve(a: number, b: number, c: number, d: number, f: number): number {
  return b + 0.5 * f * (c - a + f * (2 * a - 5 * b + 4 * c - d + f * (3 * (b - c) + d - a)));
}
