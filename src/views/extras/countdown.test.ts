/*
 * Checks the start label around its two limits: the gun, and one hour before it.
 */
import { expect, test } from 'vitest';
import { countdownText } from './countdown';

test.each([
  [3_600_001, 'start'],
  [3_600_000, 'start 60:00'],
  [151_000, 'start 2:31'],
  [200, 'start 0:01'],
  [0, 'start'],
])('%d ms before the gun the line says "%s"', (left, text) => expect(countdownText(left, 0)).toBe(text));
