/*
 * Checks what `Store` promises about its file: changes queue up, failures leave no trace, and
 * damage is reported instead of overwritten. Each test gets a new folder, removed afterwards.
 */
import { mkdtemp, readFile, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { Store } from './store';

let folder: string;
beforeEach(async () => {
  folder = await mkdtemp(join(tmpdir(), 'store-'));
});
afterEach(() => rm(folder, { recursive: true }));

test('changes made at once all count, one that throws changes nothing, and a torn write is not read', async () => {
  const store = await Store.open(folder, { count: 0 });
  // None is awaited before the next is asked for. Each still starts from the result of the one
  // before, hence 1 to 20.
  const changes = Array.from({ length: 20 }, () => store.change((state) => ++state.count));
  const broken = store.change((state) => {
    state.count = -1;
    throw new Error('no');
  });
  await expect(broken).rejects.toThrow('no');
  expect(await Promise.all(changes)).toEqual(Array.from({ length: 20 }, (_, i) => i + 1));
  expect(JSON.parse(await readFile(join(folder, 'state.json'), 'utf8'))).toEqual({ count: 20 });

  // What a crash in the middle of a write leaves behind.
  await writeFile(join(folder, 'state.json.new'), '{"count":2');
  // Only `state.json` is read on opening, so the torn `.new` file doesn't count.
  expect((await Store.open(folder, { count: 0 })).kept).toEqual({ count: 20 });
});

// `{"count":"2"}` is sound JSON, but a string where the empty state has a number.
test.each(['', '{"count":2', 'null', '[]', '{"count":"2"}', '\0\0\0\0'])(
  'a damaged file is named and kept: %j',
  async (written) => {
    const file = join(folder, 'state.json');
    await writeFile(file, written);
    await expect(Store.open(folder, { count: 0 })).rejects.toThrow(`${file} is damaged`);
    expect(await readFile(file, 'utf8')).toBe(written);
  },
);
