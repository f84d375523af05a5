import { createHash } from 'node:crypto';
import { existsSync, readdirSync, readFileSync, statSync } from 'node:fs';
import { join } from 'node:path';

/** The short content hash that the release manifest, caches and ETags share. */
export function shortHash(content: string | Uint8Array): string {
  return createHash('sha256').update(content).digest('hex').slice(0, 10);
}

/** One hash over files and whole folders, tests left out; it changes with any name or content. */
export function hashOf(...paths: string[]): string {
  const total = createHash('sha256');
  for (const path of paths) {
    for (const file of filesBelow(path)) {
      if (!file.endsWith('.test.ts')) total.update(`${file}\0`).update(readFileSync(file)).update('\0');
    }
  }
  return total.digest('hex');
}

/** The files of a folder and its subfolders in a fixed order; a file is its own list, nothing gives none. */
export function filesBelow(path: string): string[] {
  if (!existsSync(path)) return [];
  if (statSync(path).isFile()) return [path];
  return readdirSync(path)
    .sort()
    .flatMap((name) => filesBelow(join(path, name)));
}
