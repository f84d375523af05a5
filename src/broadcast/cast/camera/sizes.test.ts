/*
 * Checks the scale that `Sizes` writes into a boat's root, on a first frame at several distances
 * and then over successive frames with changing shots. The camera stays at the origin and the
 * boats are plain records, so nothing is rendered.
 */
import { PerspectiveCamera, Vector3 } from 'three';
import { expect, test } from 'vitest';
import { Sizes } from './sizes';

const HEIGHT = 1080;
const camera = new PerspectiveCamera(50, 16 / 9, 0.5, 10_000);

// At 1000 m a metre covers 1.158 px, so 4 m cover 4.63 px and 30 / 4.63 gives 6.48. The neighbour
// 10 m off caps that at 0.45 * 10 / 4 = 1.125.
test.each([
  ['alone, far away', 1000, [0], 6.48],
  ['alone, nearer', 400, [0], 2.59],
  ['with another one beside it', 1000, [0, 10], 1.125],
  ['at hand', 30, [0], 1],
])('a dinghy %s', (_where, distance, places, size) => {
  const boats = places.map((x) => dinghy(x, distance));
  // No time passes, yet the full size is there: a boat's first sizing skips the easing.
  new Sizes().update(fleetOf(boats), 'WIDE', camera, HEIGHT, 0);
  expect(boats[0]!.root.scale.x).toBeCloseTo(size, 2);
});

test('after a cut to a close shot boats ease back to their true size, aboard they have it at once', () => {
  const boat = dinghy(0, 1000);
  const sizes = new Sizes();
  const sizeIn = (kind: 'WIDE' | 'TACK' | 'ONBOARD') => {
    sizes.update(fleetOf([boat]), kind, camera, HEIGHT, 0.1);
    return boat.root.scale.x;
  };
  const grown = sizeIn('WIDE');
  // 0.1 s closes about 15% of the way, from 6.48 to some 5.64.
  const easing = sizeIn('TACK');
  expect(easing).toBeLessThan(grown);
  expect(easing).toBeGreaterThan(1);
  expect(sizeIn('ONBOARD')).toBe(1);
});

function dinghy(x: number, distance: number) {
  return {
    info: { id: `at ${x}`, role: 'sailor' },
    visible: true,
    length: 4,
    root: { position: new Vector3(x, 0, -distance), scale: new Vector3(1, 1, 1) },
  };
}

function fleetOf(boats: ReturnType<typeof dinghy>[]) {
  return new Map(boats.map((boat) => [boat.info.id, boat]));
}
