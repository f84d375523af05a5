import { mkdir, readFile, rm, stat, utimes, writeFile } from 'node:fs/promises';
import { dirname } from 'node:path';
import { setTimeout as sleep } from 'node:timers/promises';

/** Held by whoever brings `.cache/` and `dist/` up to date. */
export const BUILD_LOCK = '.cache/build.lock';

/** A holder that has not touched its file for this long is gone, whoever has its process id now. */
const STALE_MS = 30_000;

/** Runs one holder at a time across processes, so that two builds never write the same folder. */
export async function withLock<T>(file: string, run: () => Promise<T>): Promise<T> {
  await mkdir(dirname(file), { recursive: true });
  while (!(await take(file))) {
    if (await abandoned(file)) await rm(file, { force: true });
    else await sleep(200);
  }
  const heartbeat = setInterval(() => utimes(file, new Date(), new Date()).catch(() => {}), 2000);
  try {
    return await run();
  } finally {
    clearInterval(heartbeat);
    await rm(file, { force: true });
  }
}

async function take(file: string): Promise<boolean> {
  try {
    await writeFile(file, String(process.pid), { flag: 'wx' });
    return true;
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code === 'EEXIST') return false;
    throw error;
  }
}

async function abandoned(file: string): Promise<boolean> {
  try {
    if (Date.now() - (await stat(file)).mtimeMs > STALE_MS) return true;
    const holder = Number(await readFile(file, 'utf8'));
    if (holder) process.kill(holder, 0);
    return false;
  } catch (error) {
    return (error as NodeJS.ErrnoException).code === 'ESRCH';
  }
}
