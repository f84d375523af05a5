/*
 * Pins down the numbers behind the controls: how fast keys move the helm, how finger positions
 * become helm and sheet, how tilt becomes hiking, and when two fingers turn from sailing to
 * looking around. The helpers are called directly with made-up positions and times, so no page or
 * real pointer is needed. `Fingers` keeps state between calls, so each case makes its own and the
 * order of landing, moving and lifting matters.
 */
import { describe, expect, test } from 'vitest';
import { Fingers } from './input/fingers';
import { crewMoves, keyHelm, tiltHike } from './input/levels';
import { helmAt, sheetAt, sheetFrom, sheetOn, steerFrom, steerOn, type Task } from './input/tasks';
import { tiltOf } from './input/tilt';

const FRAME = 1 / 60;

/** The helm after each frame. */
function steer(helm: number, toward: number, frames: number): number[] {
  // Each frame starts from the helm that the frame before left, as in the game loop.
  return Array.from({ length: frames }, () => {
    helm = keyHelm(helm, toward, FRAME);
    return helm;
  });
}

describe('the helm by keys', () => {
  test('is hard over after a third of a second, and back soon after', () => {
    const built = steer(0, 1, 20);
    // Index 9 is the tenth frame, 1/6 s; index 19 is the twentieth, 1/3 s, where the helm must be
    // exactly 1.
    expect([built[9], built[19]]).toEqual([expect.closeTo(0.53, 2), 1]);
    expect(steer(1, 0, 20).at(-1)).toBeLessThan(0.02);
  });

  test('crosses over within a few frames', () => {
    expect(steer(0.8, -1, 5).findIndex((helm) => helm < 0)).toBeLessThan(5);
    // No time passed means no movement, whether a key is held or not.
    expect([keyHelm(0.8, -1, 0), keyHelm(0.8, 0, 0)]).toEqual([0.8, 0.8]);
  });
});

/**
 * The centre is at x = 85 and y = 525. Helm is full 50 px to either side; the sheet runs from 1 at
 * y = 425 to 0 at y = 625.
 */
const PAD = { left: 10, top: 400, width: 150, height: 250 };

// Full helm takes 78 px on a 600 px window, but at most 95 and at least 45 px; beyond that it
// stays at 1 or −1.
test.each<[string, Task, number[], number[]]>([
  ['from where the finger landed', steerFrom(100, 600), [100, 139, 400, 22], [0, 0.5, 1, -1]],
  ['no farther than this on a large screen', steerFrom(100, 2000), [147.5, 195], [0.5, 1]],
  ['nor nearer on a small one', steerFrom(100, 200), [145], [1]],
  ['on the pad', steerOn(PAD), [85, 110, 135, 0], [0, 0.5, 1, -1]],
])('steering %s', (_, task, at, helm) => {
  expect(at.map((x) => helmAt(task, x))).toEqual(helm);
});

test.each<[string, Task, number[], number[]]>([
  ['from where the finger landed', sheetFrom(300, 0.4), [300, 250, 100, 390], [0.4, 0.65, 1, 0]],
  ['on the pad', sheetOn(PAD), [410, 425, 525, 625, 640], [1, 1, 0.5, 0, 0]],
])('sheeting %s', (_, task, at, sheet) => {
  expect(at.map((y) => sheetAt(task, y))).toEqual(sheet.map((value) => expect.closeTo(value)));
});

test('a tilt to windward hikes, however the phone is held', () => {
  // Full hiking takes 25 degrees towards the side of the wind angle's sign; the other way gives 0,
  // not a negative value. A wind angle of 0 counts as positive.
  expect([tiltHike(25, 40), tiltHike(-12.5, -40), tiltHike(-25, 40), tiltHike(10, 0)]).toEqual([
    1, 0.5, 0, 0.4,
  ]);
  const angles = [0, 90, 180, 270, -90];
  // The screen's angle decides which reading counts and with which sign; 270 and −90 are the same
  // position.
  expect(angles.map((angle) => tiltOf(angle, 3, 5))).toEqual([5, 3, -5, -3, -3]);
  expect(tiltOf(0, null, null)).toBe(0);
  expect(crewMoves(-0.5, 1, 0.2)).toBe(0);
});

describe('two fingers', () => {
  const steering = steerFrom(100, 500);
  const sheeting = sheetFrom(300, 0.4);
  // Not primary by default, since a primary touch makes `Fingers` drop those it still holds, as
  // the last test shows.
  const at = (
    pointerId: number,
    timeStamp: number,
    clientX = 100,
    pointerType = 'touch',
    isPrimary = false,
  ) => ({
    pointerId,
    timeStamp,
    clientX,
    clientY: 300,
    pointerType,
    isPrimary,
  });

  /** What two fingers do, the second so many ms later. */
  function roles(first: Task, second: Task, later: number, type = 'touch', onWater = true): string {
    const fingers = new Fingers({ onLook: null, onZoom: null });
    const one = fingers.land(at(1, 0), first, true);
    const two = fingers.land(at(2, later, 200, type), second, onWater);
    // Read only after both have landed, because the second landing can change the first finger's
    // task as well.
    return `${one.task.role} ${two.task.role}`;
  }

  test.each([
    ['landing together look', roles(steering, sheeting, 200), 'look look'],
    ['steer and sheet', roles(steering, sheeting, 500), 'steer sheet'],
    ['with the same wish look', roles(steering, steering, 500), 'look look'],
    ['leave the pads alone', roles(steering, steerOn(PAD), 100, 'touch', false), 'steer steer'],
    ['are not a finger and a mouse', roles(steering, steering, 100, 'mouse'), 'steer steer'],
  ])('%s', (_, found, expected) => expect(found).toBe(expected));

  test('turn the view by half of what each moves, and pinch it', () => {
    const looks: number[] = [];
    const zooms: number[] = [];
    const fingers = new Fingers({ onLook: (dx) => looks.push(dx), onZoom: (factor) => zooms.push(factor) });
    fingers.land(at(1, 0, 100), steering, true);
    fingers.land(at(2, 100, 200), steering, true);
    // The first move only measures the distance, 100 px, and zooms nothing. Then distances of 80,
    // 10, 5 and 40 px follow, with anything under 20 counted as 20; each factor is the old
    // distance over the new.
    for (const x of [200, 180, 110, 105, 140]) fingers.move(at(2, 200, x));
    expect(looks).toEqual([0, -10, -35, -2.5, 17.5]);
    // Fingers that nearly touch have no distance worth measuring.
    expect(zooms).toEqual([100 / 80, 80 / 20, 1, 20 / 40]);
    fingers.lift(1);
    fingers.move(at(2, 300, 150));
    // The finger left over turns the view by its full 10 px, and no further zoom is reported.
    expect([looks.at(-1), zooms.length]).toEqual([10, 4]);
  });

  test('leave nothing behind when one was lifted unseen', () => {
    const fingers = new Fingers({ onLook: null, onZoom: null });
    fingers.land(at(1, 0, 100, 'touch', true), steering, true);
    fingers.move(at(1, 10, 165));
    expect(fingers.helm()).toBe(1);
    // A touch is primary only when no other touch is down, so finger 1 must be gone. Its helm has
    // to become null, which lets the keys steer again.
    fingers.land(at(2, 900, 300, 'touch', true), sheeting, true);
    expect(fingers.helm()).toBeNull();
  });
});
