/*
 * Places land, box and obstacles twice, with the real cosine and with one that is off in its last
 * digits, and expects equal results because of the rounding to centimetres.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { makeProjector } from './geo';
import { decodeObstacles } from './obstacles';
import { decodeLandPolys, packBox } from './outlines';

afterEach(() => vi.restoreAllMocks());

it('places the same shore on a device whose cosines end in other digits', () => {
  const center = [54.6573, 24.9341] as const;
  const shore = [1234, -567, 891, 23, -45, 678];
  const pack = { center, bbox: [24.88, 54.62, 24.98, 54.68] as const, land: [[shore]] };
  const file = { center, landmarks: [{ id: 'pier', solid: [shore] }] };
  const place = () => {
    const projector = makeProjector(54.6412, 24.9013);
    return [decodeLandPolys(pack, projector), packBox(pack, projector), decodeObstacles(file, projector)];
  };
  const here = place();
  // Taken before the spy replaces it, or the mock would call itself without end.
  const { cos } = Math;
  vi.spyOn(Math, 'cos').mockImplementation((x) => cos(x) * (1 + 3 * Number.EPSILON));
  expect(place()).toEqual(here);
});
