import { mkdir, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { buoy } from './models/buoy';
import { writeGlb } from './models/gltf';
import { ilca } from './models/ilca';
import { keelboat } from './models/keelboat';
import { motorboat } from './models/motorboat';
import { optimist } from './models/optimist';

const MODELS = { optimist, ilca, keelboat, motorboat, buoy };

/** Writes a boat model per class: metres, +z toward the bow, −x to starboard, the waterline at y 0. */
export async function make(outDir: string): Promise<void> {
  await mkdir(outDir, { recursive: true });
  for (const [name, build] of Object.entries(MODELS)) {
    await writeFile(join(outDir, `${name}.glb`), writeGlb(name, build()));
  }
}
