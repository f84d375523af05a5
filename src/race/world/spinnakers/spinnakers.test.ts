import { expect, test } from 'vitest';
import { CLASSES } from '#race/sim/classes';
import { makeBoat } from '#race/sim/physics';
import { fly, makeFlight } from './flight';

test('a kite goes up the mast as a streak, fills from its pole on the side away from the main, and swings over in a gybe', () => {
  const flight = makeFlight();
  const st = makeBoat(0, 0, 0);
  const pose = (more: object, dt = 10) => fly(flight, Object.assign(st, more), dt);
  const foot = () => flight.port.distanceTo(flight.starboard);

  pose({ spinUp: 0.02, boomSide: 1, awa: 150 });
  expect(flight.isShown).toBe(false);
  pose({ spinUp: 0.3 });
  expect(flight.head.y).toBeCloseTo(3.49);
  expect(foot()).toBeLessThan(0.7);
  pose({ spinUp: 1 });
  expect(flight.head.toArray()).toEqual([0, expect.closeTo(9.3), expect.closeTo(0.96)]);
  expect(foot()).toBeGreaterThan(3.5);
  expect(flight.poleEnd.distanceTo(flight.port)).toBeCloseTo(0);
  expect(flight.port.x).toBeGreaterThan(1.5);
  // Its belly keeps clear of the bow.
  expect((flight.port.z + flight.starboard.z) / 2 + flight.belly.z).toBeGreaterThan(CLASSES.platu.length / 2);

  pose({ boomSide: -1, spinGybe: 3 }, 1 / 60);
  expect(flight.port.x).toBeGreaterThan(1.4);
  pose({});
  expect(foot()).toBeLessThan(2.5);
  expect(flight.poleEnd.distanceTo(flight.starboard)).toBeCloseTo(0);

  pose({ spinUp: 0, shrimp: 2 });
  expect([flight.isShown, flight.head.y]).toEqual([true, 0.2]);
});
