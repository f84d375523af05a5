import { clamp } from '#base/numbers';
import { placeAt } from './curve';
import { HEAD_STEP, HEAD_SUB, headFixed, headSlot, TAIL_STEP } from './grid';
import type { Slots } from './slots';

/** The slots that a boat's tail covers, and whether it goes on from the last one to the boat. */
export interface TailRange {
  first: number;
  last: number;
  isLive: boolean;
}

/** One point of a tail, older ones first. A hole's x and z are not numbers. `age` is 0 to 1; `index` counts slots, or
 *  the fine points since the first slot where `isHead` is set; `isNow` marks the boat itself. */
export type PointTaker = (
  x: number,
  z: number,
  age: number,
  index: number,
  isNow: boolean,
  isHead: boolean,
  t: number,
) => void;

/** Of all points, no more than this share goes to the fine part near the boat. */
const HEAD_SHARE = 0.4;
const LEAST_HEAD_POINTS = 8;

const scratchPlace = { x: 0, z: 0 };

/** Gives about `max` points of a tail, all but the boat itself. Thinned out, it keeps to multiples of its stride, so
 *  that the same points stay chosen while the boat sails on. */
export function walkTail(
  slots: Slots,
  row: number,
  { first, last, isLive }: TailRange,
  t: number,
  max: number,
  take: PointTaker,
): void {
  const fade = (last - first + 1) * TAIL_STEP;
  const headFrom = isLive ? headSlot(first, last) : last + 1;
  const fineFrom = headFrom * HEAD_SUB;
  const finePoints = isLive ? headFixed(t, slots.start, headFrom) + 1 : 0;
  const fineStride = Math.max(1, Math.ceil(finePoints / Math.max(LEAST_HEAD_POINTS, HEAD_SHARE * max)));
  const coarse = headFrom - first;
  const stride = Math.max(1, Math.ceil(coarse / Math.max(2, max - finePoints / fineStride)));

  for (let slot = Math.ceil(first / stride) * stride; slot < headFrom; slot += stride) {
    slots.fill(slot, slot);
    givePoint(slots, row, slot * HEAD_SUB, t, fade, false, take);
  }
  if (!isLive) {
    slots.fill(last, last);
    if (last % stride !== 0) givePoint(slots, row, last * HEAD_SUB, t, fade, false, take);
    return;
  }
  slots.fill(headFrom - 1, last + 2);
  const fineTo = fineFrom + finePoints;
  for (let fine = fineFrom; fine < fineTo; fine += fineStride - (fine % fineStride)) {
    givePoint(slots, row, fine, t, fade, true, take);
  }
}

function givePoint(
  slots: Slots,
  row: number,
  fine: number,
  t: number,
  fade: number,
  isHead: boolean,
  take: PointTaker,
): void {
  const slot = Math.floor(fine / HEAD_SUB);
  const { x, z } = placeAt(slots, row, slot, (fine % HEAD_SUB) / HEAD_SUB, scratchPlace);
  const moment = slots.start + fine * HEAD_STEP;
  const age = Number.isNaN(x) ? 0 : clamp((t - moment) / fade, 0, 1);
  take(x, z, age, isHead ? fine : slot, false, isHead, moment);
}
