/*
 * Checks where aim puts the pointer and which way it turns. The table takes points of the scene
 * through a camera and toScreen first, while the later tests hand aim its screen spots directly,
 * so that the limits for phones, texts and lens can be worked out by hand.
 */
import { PerspectiveCamera } from 'three';
import { expect, test } from 'vitest';
import { type Aim, aim } from './aim';
import { toScreen } from './screen';

const SCREEN = [1000, 800] as const;
const spot = () => ({ x: 0, y: 0, isBehind: false });

/** A camera 2 m above the water looks north; the boat is 10 m ahead, the target where it is said. */
function aimAt(east: number, north: number): Aim {
  const camera = new PerspectiveCamera(60, SCREEN[0] / SCREEN[1], 0.1, 1000);
  camera.position.y = 2;
  camera.updateMatrixWorld();
  const target = toScreen(camera, east, 0.5, -north, ...SCREEN, spot());
  const boat = toScreen(camera, 0, 0, -10, ...SCREEN, spot());
  return aim(target, boat, ...SCREEN, { mode: 'off', angle: 0, x: 0, y: 0 });
}

// The safe part of this screen: 40 to 960 across, 150 to 650 down.
test.each<[string, number, number, Partial<Aim>]>([
  ['far ahead, from below the boat', 0, 300, { mode: 'boat', x: 500, angle: 0 }],
  ['just at the pointer', 0, 5, { mode: 'boat', angle: 0 }],
  ['off to the right, from the edge', 100, 20, { mode: 'edge', x: 960, angle: expect.closeTo(90, -1) }],
  ['behind to the left, from the edge', -50, -5, { mode: 'edge', x: 40, angle: expect.closeTo(-90, -1) }],
  ['straight behind, from the bottom', 0, -50, { mode: 'edge', x: 500, y: 650, angle: 180 }],
  ['beside the camera', 5, 0, { mode: 'edge', x: 960 }],
])('points to a spot %s', (_, east, north, expected) => {
  // Only the fields named in a row are compared. A closeTo precision of -1 accepts angles less
  // than 5 degrees off.
  expect(aimAt(east, north)).toMatchObject(expected);
});

test('leaves a phone’s instruments and controls free', () => {
  const seat = { x: 200, y: 700, isBehind: false };
  // At 390 px wide the narrow limits hold: 800 - 200 = 600 is the lowest place, so 700 + 64 is cut
  // to it. The old angle of 9 has to be overwritten.
  const aimed = aim({ x: 200, y: 300, isBehind: false }, seat, 390, 800, {
    mode: 'off',
    angle: 9,
    x: 0,
    y: 0,
  });
  expect(aimed).toEqual({ mode: 'boat', x: 200, y: 600, angle: 0 });
});

test('stays below the texts, however far down they reach', () => {
  const far = { x: 0, y: 100, isBehind: false };
  const topWith = (linesEnd: number) =>
    aim(far, far, 390, 800, { mode: 'off', angle: 0, x: 0, y: 0 }, { linesEnd, lens: null }).y;
  // The upper limit is 290 without texts, then 400 + 34 = 434, and 934 is cut to the lower limit
  // of 600.
  expect([0, 400, 900].map(topWith)).toEqual([290, 434, 600]);
});

test('at the picture’s edge it steps aside from the sail lens', () => {
  const spot = { x: 2000, y: 200, isBehind: false };
  const lens = { left: 840, right: 990, top: 180, bottom: 320 };
  const aimed = aim(spot, spot, 1000, 800, { mode: 'off', angle: 0, x: 0, y: 0 }, { linesEnd: 0, lens });
  // The edge point is about (960, 339), within 34 px of the lens. That lies in the right half, so
  // x becomes 840 - 34 = 806.
  expect(aimed).toMatchObject({ mode: 'edge', x: 806 });
});
