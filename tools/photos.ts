import { copyFile, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import type { Photo } from '../service/recording';
import { SHOTS } from './photos/shots';

/** Puts the sample session's photos in place, as `photos/shoot.ts` has taken them. */
export async function make(outDir: string): Promise<void> {
  const photos: Photo[] = SHOTS.map(({ boat, t_ms, file }) => ({ boat, t_ms, file }));
  await writeFile(join(outDir, 'photos.json'), JSON.stringify(photos));
  await Promise.all(photos.map(({ file }) => copyFile(join('tools/photos/taken', file), join(outDir, file))));
}
