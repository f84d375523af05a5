/*
 * Checks where the seat's eye lands for hand-made boxes of a dinghy, a keelboat and a motor
 * launch, and that some inputs give no seat. The expected numbers are worked out from the boxes.
 */
import { expect, test } from 'vitest';
import { type MeshBox, seatEye } from './seateye';

const box = (name: string, min: MeshBox['min'], max: MeshBox['max']): MeshBox => ({ name, min, max });
const dinghy = [
  box('hull', [-0.5, -0.2, -1.15], [0.5, 0.4, 1.15]),
  box('mast', [-0.02, 0, 0.63], [0.02, 2.6, 0.67]),
  box('sail', [-0.2, 0.5, -1.4], [0.2, 2.9, 0.9]),
];
const keelboat = [
  box('hull', [-1.3, -0.4, -3.75], [1.3, 1.1, 3.75]),
  box('coachroof', [-0.6, 1, -1], [0.6, 1.6, 2]),
  box('mast', [-0.05, 0.9, 0.5], [0.05, 11, 0.7]),
  box('jib', [-0.2, 1, 0.7], [0.2, 8, 3.6]),
];
const launch = [
  box('hull', [-1, -0.3, -2.5], [1, 0.6, 2.5]),
  box('console', [-0.3, 0.2, -0.3], [0.3, 1.5, 0.2]),
];

// The dinghy's eye is at z 0.67 + 0.06 = 0.73, which leaves 1.15 − 0.73 = 0.42 to the bow. The
// launch has no mast: −2.5 + 0.42 × 5 = −0.4, and 1.5 + 0.35 = 1.85 high.
test.each([
  ['over the bow, before the spar', dinghy, 1, [0, 0.4 + 0.42 * Math.tan(Math.PI / 6), 0.73]],
  ['past the jib to port', keelboat, 1, [0.25, 1.1 + 2.99 * Math.tan(Math.PI / 6), 0.76]],
  ['past the jib to starboard', keelboat, -1, [-0.25, 1.1 + 2.99 * Math.tan(Math.PI / 6), 0.76]],
  ['no higher than the spar allows', [dinghy[0]!, box('mast', [0, 0, 0], [0, 1, 0])], 1, [0, 0.6, 0.06]],
  [
    'but never inside a cabin',
    [dinghy[0]!, box('cabin', [-1, 0, -1], [1, 1.2, 1]), box('mast', [0, 0, 0], [0, 1, 0])],
    1,
    [0, 1.35, 0.06],
  ],
  ['over the console', launch, 1, [0, 1.85, -0.4]],
])('%s', (_, boxes, side, [x, y, z]) => {
  const eye = seatEye(boxes, { side })!;
  expect(eye.x).toBeCloseTo(x!);
  expect(eye.y).toBeCloseTo(y!);
  expect(eye.z).toBeCloseTo(z!);
});

test('marks carry nobody', () => {
  // The kind alone decides here: the same boxes give a seat above.
  expect(seatEye(dinghy, { kind: 'buoy' })).toBeNull();
  expect(seatEye([])).toBeNull();
});
