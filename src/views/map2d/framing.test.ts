/*
 * Runs fleets of made-up boats through the framing and checks which boats the resulting picture
 * holds, how wide it is and where its middle lies. Grids of points go in as boats or track, on one
 * screen size whose zoom limits none of the cases reach. The box around the points is also tested
 * by itself.
 */
import { expect, test } from 'vitest';
import type { ScenePoint } from '../types';
import { type FrameRequest, frameBoats, robustBox } from './framing';

const PHONE = { track: [], me: null, w: 390, h: 600, minMpp: 0.08, maxMpp: 25 };

/** Boats on a grid around a place. */
function fleetAt(x: number, z: number, count: number, apart: number): ScenePoint[] {
  // The grid is centred on the place only when full: 16 boats fill 4 × 4, but 5 leave gaps in 3 ×
  // 3.
  const side = Math.ceil(Math.sqrt(count));
  const middle = ((side - 1) * apart) / 2;
  return Array.from({ length: count }, (_, i) => [
    x + (i % side) * apart - middle,
    z + Math.floor(i / side) * apart - middle,
  ]);
}

function frame(request: Partial<FrameRequest> & Pick<FrameRequest, 'boats'>) {
  const asked = { ...PHONE, ...request };
  const { mpp, cx, cz } = frameBoats(asked);
  const shows = ([x, z]: ScenePoint) =>
    Math.abs(x - cx) <= (asked.w / 2) * mpp && Math.abs(z - cz) <= (asked.h / 2) * mpp;
  // The width is the shorter side, so the least spans show up in it directly.
  return { mpp, cx, cz, shows, width: Math.round(asked.w * mpp) };
}

test('a race and a spread training are shown whole, and no larger than needed', () => {
  for (const apart of [15, 400]) {
    const boats = fleetAt(900, -300, 16, apart);
    const { shows, width, cx, cz } = frame({ boats });
    expect(boats.every(shows)).toBe(true);
    // Four boats a row span three gaps: 15 m apart gives 51.75 m, so 500 holds; 400 m apart gives
    // 1380.
    expect(width).toBeCloseTo(Math.max(500, 3 * apart * 1.15));
    expect([cx, cz]).toEqual([900, -300]);
  }
});

test('one boat has 800 m around it, and water without boats shows where they were', () => {
  expect(frame({ boats: [[40, 50]] })).toMatchObject({ width: 800, cx: 40, cz: 50 });
  const track = fleetAt(2000, 0, 100, 100);
  expect(frame({ boats: [], track })).toMatchObject({ cx: 2000, cz: 0 });
  expect(frame({ boats: [] })).toMatchObject({ width: 800, cx: 0, cz: 0 });
});

test('a boat left ashore far away changes nothing, but two groups of some size are both shown', () => {
  const race = fleetAt(0, 0, 9, 30);
  const alone = frame({ boats: race });
  expect(frame({ boats: [...race, [4000, 9000]] })).toMatchObject({ mpp: alone.mpp, cx: alone.cx });
  // Four boats stay because 4 × 3 exceeds 9; the single one above does not.
  const others = fleetAt(2500, 0, 4, 30);
  const { shows } = frame({ boats: [...race, ...others] });
  expect([...race, ...others].every(shows)).toBe(true);
});

test('however far boats are spread, the picture has boats in it', () => {
  const boats = [...fleetAt(0, 0, 5, 50), ...fleetAt(40_000, 0, 3, 50)];
  const { width, shows } = frame({ boats });
  // Both groups count, as 3 × 3 exceeds 5, so the span is capped and the median picks the larger
  // group's end.
  expect(width).toBeCloseTo(6000 * 1.15);
  expect(boats.filter(shows)).toHaveLength(5);
});

test('the followed boat is in the middle with the fleet around it, or alone when that is out of sight', () => {
  const boats = fleetAt(0, 0, 16, 200);
  const me = boats[0]!;
  const { shows, cx, cz } = frame({ boats, me });
  expect([cx, cz]).toEqual(me);
  expect(boats.every(shows)).toBe(true);
  const ashore: ScenePoint = [20_000, 0];
  expect(frame({ boats: [...boats, ashore], me: ashore })).toMatchObject({ width: 800, cx: 20_000 });
});

test('the box leaves out what lies beyond its hundredths', () => {
  const points = Array.from({ length: 101 }, (_, i): ScenePoint => [i, -i]);
  // Of 101 sorted values, share 0.02 picks index 2 and 0.98 index 98.
  expect(robustBox(points)).toEqual([2, -98, 98, -2]);
  expect(robustBox([])).toBeNull();
});
