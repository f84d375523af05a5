/*
 * Checks the course and the speed made good that `phoneDataFrom` derives from speed, heading and
 * mark.
 */
import { expect, test } from 'vitest';
import { phoneDataFrom } from './data';

/**
 * The object given as `vmg` is no number, so without a mark the result is null.
 */
const from = (st: object, options = {}) => phoneDataFrom(st, null, { up: 1 }, options);

test('a boat going astern moves opposite to her heading', () => {
  expect(from({ v: -1, hdg: 10 })).toMatchObject({ sogMps: 1, hdgDeg: 10, cogDeg: 190 });
});

test.each([
  [{ markBrgDeg: 90 }, 3],
  [{ markBrgDeg: 270 }, -3],
  [{ markBrgDeg: null }, null],
])('made good toward %o: %s m/s', (options, vmg) => {
  const { vmgMps } = from({ v: 3, hdg: 90 }, options);
  if (vmg === null) expect(vmgMps).toBeNull();
  else expect(vmgMps).toBeCloseTo(vmg);
});
