import { expect, test } from 'vitest';
import type { FleetBoat } from '#world/fleet/boats';
import { commonClass } from './sailors';

const fleet = (...models: string[]) =>
  models.map((model) => ({ info: { role: 'sailor', model } }) as FleetBoat);

test('the class that most sail counts, of equals the first, and without sailors the usual one', () => {
  expect(commonClass(fleet('ilca', 'optimist', 'optimist'))).toBe('optimist');
  // One each is a tie, which the first met wins.
  expect(commonClass(fleet('optimist', 'ilca'))).toBe('optimist');
  expect(commonClass([])).toBe('ilca');
});
