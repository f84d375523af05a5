/*
 * Checks the hold on a store across processes: a child takes it and is killed, then this process
 * tries for the same folder. The folder is a fresh temporary one, removed afterwards.
 */
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { mkdtemp, rm, symlink } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { holdStore } from './hold';

let folder: string;
beforeEach(async () => {
  folder = await mkdtemp(join(tmpdir(), 'hold-'));
});
afterEach(() => rm(folder, { recursive: true }));

/**
 * Runs in a process of its own, since a hold ends only with its process; the timer keeps that one
 * alive, as the hold itself does not.
 */
const holder = `
  import { holdStore } from './service/hold.ts';
  const hold = await holdStore(process.argv[1]);
  await hold.openAt('http://there/');
  console.log('held');
  setInterval(() => {}, 1000);
`;

test('a store has one holder, who can be found, and is free once that one was killed', async () => {
  const store = join(folder, 'store');
  const args = ['--import', 'tsx', '--input-type=module', '--eval', holder, store];
  const other = spawn(process.execPath, args, { stdio: ['ignore', 'pipe', 'inherit'] });
  try {
    await once(other.stdout, 'data');
    // Both names lead to one real path, which the hold goes by.
    await symlink(store, join(folder, 'also'));
    for (const name of ['store', 'also']) {
      await expect(holdStore(join(folder, name))).rejects.toThrow('open already at http://there/');
    }
  } finally {
    other.kill('SIGKILL');
    // The hold is free when the process is gone, not when the signal is sent.
    await once(other, 'exit');
  }

  const starts = await Promise.allSettled(Array.from({ length: 8 }, () => holdStore(store)));
  expect(starts.filter(({ status }) => status === 'fulfilled')).toHaveLength(1);
});
