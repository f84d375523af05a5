import { existsSync } from 'node:fs';
import { mkdir, readFile, rename, rm, writeFile } from 'node:fs/promises';
import { dirname } from 'node:path';

/**
 * Makes a folder below `.cache/` again only when the key of its inputs has changed.
 * A run that fails leaves the former folder as it was.
 */
export async function remake(
  folder: string,
  key: string,
  make: (outDir: string) => Promise<void>,
): Promise<void> {
  const target = `.cache/${folder}`;
  const keyFile = `.cache/keys/${folder.replaceAll('/', '-')}`;
  const madeFrom = await readFile(keyFile, 'utf8').catch(() => '');
  if (madeFrom === key && existsSync(target)) return;

  const fresh = `.cache/new/${folder}`;
  await rm(fresh, { recursive: true, force: true });
  await mkdir(fresh, { recursive: true });
  await make(fresh);

  await rm(keyFile, { force: true });
  await rm(target, { recursive: true, force: true });
  await mkdir(dirname(target), { recursive: true });
  await rename(fresh, target);
  await mkdir(dirname(keyFile), { recursive: true });
  await writeFile(keyFile, key);
}
