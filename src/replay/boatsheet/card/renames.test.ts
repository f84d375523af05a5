/*
 * Follows one boat through renames, an undo and refused saves, with `ways` giving the names that
 * undo and redo would bring.
 */
import { expect, test } from 'vitest';
import { Renames } from './renames';

test('names go back and forth; a new one ends the way forth, a refused step can be tried again', async () => {
  let name = 'Gull';
  let isOnline = true;
  // Stands for the server: while offline it refuses and leaves the name alone.
  const renames = new Renames(async (_id, next) => {
    if (isOnline) name = next;
    return isOnline;
  });
  const ways = () => [renames.next('a', 'undo'), renames.next('a', 'redo')];
  await renames.rename('a', 'Gull', 'Tern');
  await renames.rename('a', 'Tern', '');
  expect(ways()).toEqual(['Tern', null]);
  await renames.step('a', 'undo');
  // The empty name is the redo of the second rename, not a missing step, which would be null.
  expect([name, ...ways()]).toEqual(['Tern', 'Gull', '']);

  // A refused undo stays available, and a refused rename neither adds a step nor clears the redo.
  isOnline = false;
  await renames.step('a', 'undo');
  await renames.rename('a', 'Tern', 'Crow');
  expect([name, ...ways()]).toEqual(['Tern', 'Gull', '']);
  isOnline = true;
  await renames.rename('a', 'Tern', 'Crow');
  expect([name, ...ways()]).toEqual(['Crow', 'Tern', null]);
  expect(renames.next('b', 'undo')).toBeNull();
});
