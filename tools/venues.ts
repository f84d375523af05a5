/*
 * Draws the towns in `TOWNS`, checks them and writes them as JSON, either as one set of files per
 * venue with an index or as the list of playable venues. Both ways share one drawing per process,
 * kept in `drawn`.
 */
import { mkdir, writeFile } from 'node:fs/promises';
import { dirname, join } from 'node:path';
import { venueFaults } from './venues/check';
import { CREDIT, type VenueFiles, venueFiles } from './venues/pack';
import { playableVenues } from './venues/playable';
import { TOWNS } from './venues/towns';

/** Writes the hand-made venues: their index, and each one's pack and landmarks. */
export async function make(outDir: string): Promise<void> {
  await mkdir(outDir, { recursive: true });
  // All venues are drawn and checked before the first is written, so a fault leaves no partial
  // set.
  const venues = drawVenues();
  for (const { entry, pack, landmarks } of venues) {
    await writeFile(join(outDir, entry.file), JSON.stringify(pack));
    if (landmarks) await writeFile(join(outDir, entry.landmarks!), JSON.stringify(landmarks));
  }
  const index = { v: 1, attribution: CREDIT, venues: venues.map(({ entry }) => entry) };
  await writeFile(join(outDir, 'index.json'), JSON.stringify(index, null, 1));
}

/** Writes the game's list of the venues and classes that have room for a course. */
export async function makePlayable(outFile: string): Promise<void> {
  await mkdir(dirname(outFile), { recursive: true });
  await writeFile(outFile, JSON.stringify(playableVenues(drawVenues()), null, 1));
}

let drawn: VenueFiles[] | undefined;

function drawVenues(): VenueFiles[] {
  // When a town throws, nothing is assigned, and the next call draws all of them anew.
  drawn ??= Object.values(TOWNS).map((draw) => {
    const files = venueFiles(draw());
    const faults = venueFaults(files.pack, files.landmarks);
    if (faults.length)
      throw new Error(`${files.entry.id} is badly drawn:\n${faults.slice(0, 20).join('\n')}`);
    return files;
  });
  return drawn;
}
