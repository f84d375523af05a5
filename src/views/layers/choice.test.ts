/*
 * Checks how a choice of layers passes between the address, the stored string and the set to draw.
 */
import { expect, test } from 'vitest';
import { effectiveLayers, layersFromAddress, layersToAddress, serializeLayers, validLayers } from './choice';

test.each([
  ['wind,grid', 'grid,wind'],
  ['grid,grid,foo', 'grid'],
  ['foo', null],
  ['', null],
  [null, null],
  ['off', ''],
  ['0', ''],
])('the address %j chooses %j', (value, chosen) => expect(layersFromAddress(value)).toBe(chosen));

test('a choice goes to the address and back; the session’s own needs none', () => {
  expect(layersToAddress('auto')).toBeNull();
  // No layer goes out as "0" and comes back as ''; an empty address value would read as no choice.
  for (const stored of ['', 'grid,gap']) expect(layersFromAddress(layersToAddress(stored))).toBe(stored);
});

// "grid," fails because the split leaves an empty word, which is no id.
test.each([
  ['auto', true],
  ['', true],
  ['grid,lay', true],
  ['grid,', false],
  ['Grid', false],
  ['toString', false],
  [5, false],
])('%j may be stored: %j', (value, isValid) => expect(validLayers(value)).toBe(isValid));

test.each([
  ['auto', true, 'grid,lay,zone'],
  ['auto', false, ''],
  ['', true, ''],
  ['wind,lay', false, 'lay,wind'],
])('%j with a course (%j) shows %j', (stored, hasCourse, shown) =>
  expect(serializeLayers(effectiveLayers(stored, hasCourse))).toBe(shown),
);
