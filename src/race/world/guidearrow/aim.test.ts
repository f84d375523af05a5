/*
 * Checks aim against a free room given as a box. The table projects points of the scene with
 * toScreen, while the last test passes screen spots directly, to get a boat outside the room and a
 * room smaller than the pointer's margins.
 */
import { PerspectiveCamera } from 'three';
import { expect, test } from 'vitest';
import { type Aim, aim } from './aim';
import { toScreen } from './screen';

const SCREEN = [1000, 800] as const;
const room = { left: 0, top: 100, right: 1000, bottom: 700 };
/**
 * toScreen fills and returns the object it is given, so target and boat need one each.
 */
const spot = () => ({ x: 0, y: 0, isBehind: false });

/** A camera 2 m above the water looks north; the boat is 10 m ahead, the target where it is said. */
function aimAt(east: number, north: number): Aim {
  const camera = new PerspectiveCamera(60, SCREEN[0] / SCREEN[1], 0.1, 1000);
  camera.position.y = 2;
  // toScreen reads matrixWorldInverse, which does not follow a change of position by itself.
  camera.updateMatrixWorld();
  const target = toScreen(camera, east, 0.5, -north, ...SCREEN, spot());
  const boat = toScreen(camera, 0, 0, -10, ...SCREEN, spot());
  return aim(target, boat, room, { mode: 'off', angle: 0, x: 0, y: 0 });
}

// The pointer's part of this room: 34 to 966 across, 134 to 644 down.
test.each<[string, number, number, Partial<Aim>]>([
  ['far ahead, from below the boat', 0, 300, { mode: 'boat', x: 500, angle: 0 }],
  ['just at the pointer', 0, 5, { mode: 'boat', angle: 0 }],
  ['off to the right, from the edge', 100, 20, { mode: 'edge', x: 966, angle: expect.closeTo(90, -1) }],
  ['behind to the left, from the edge', -50, -5, { mode: 'edge', x: 34, angle: expect.closeTo(-90, -1) }],
  ['straight behind, from the bottom', 0, -50, { mode: 'edge', x: 500, y: 644, angle: 180 }],
  ['beside the camera', 5, 0, { mode: 'edge', x: 966 }],
])('points to a spot %s', (_, east, north, expected) => {
  // In the row just at the pointer, the target lands near y 608 and the pointer near 603. That is
  // less than 36 px apart, so the angle is 0 instead of straight down.
  expect(aimAt(east, north)).toMatchObject(expected);
});

test('stays in the free room, also with the boat outside and where there is hardly any', () => {
  const seat = { x: 100, y: 700, isBehind: false };
  const ahead = { x: 250, y: 300, isBehind: false };
  const pointer = () => ({ mode: 'off' as const, angle: 9, x: 0, y: 0 });
  expect(aim(ahead, seat, { left: 160, top: 200, right: 390, bottom: 600 }, pointer())).toMatchObject({
    mode: 'boat',
    x: 194,
    y: 544,
  });
  // The margins exceed this 40 px room, so left wins over right (160 + 34 = 194) and bottom over
  // top (240 - 56 = 184), which is above the room itself.
  expect(aim(ahead, seat, { left: 160, top: 200, right: 200, bottom: 240 }, pointer())).toMatchObject({
    x: 194,
    y: 184,
  });
});
