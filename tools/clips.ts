/*
 * Turns the table of takes into `clips.json` and copies each take's video and still picture beside
 * it. The JSON comes first, so a track that cannot be read or parsed stops the run before a file
 * is copied.
 */
import { copyFile, readFile, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import type { FilmedClip } from '../service/recording';
import { SIZE, TAKES, type Take } from './clips/takes';

const TAKEN = 'tools/clips/taken';
/** The camera's place is known exactly here. */
const SURE = 1;

/** Puts the sample session's clips in place, as `clips/shoot.ts` has filmed them. */
export async function make(outDir: string): Promise<void> {
  await writeFile(join(outDir, 'clips.json'), JSON.stringify(await Promise.all(TAKES.map(clipOf))));
  const files = TAKES.flatMap(({ name }) => [`${name}.mp4`, `${name}.jpg`]);
  await Promise.all(files.map((file) => copyFile(join(TAKEN, file), join(outDir, file))));
}

async function clipOf({ name, boat, t_ms, dur_s, hfov_deg, whistles }: Take): Promise<FilmedClip> {
  const track: number[][] = JSON.parse(await readFile(join(TAKEN, `${name}.json`), 'utf8'));
  // `SURE` goes on the end of each row, after the time, latitude, longitude, bearing, elevation
  // and roll.
  const samples = track.map((sample) => [...sample, SURE]);
  return { name, boat, t_ms, dur_s, hfov_deg, whistles, samples, w: SIZE.width, h: SIZE.height };
}
