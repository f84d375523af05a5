import { mkdir, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { type Recording, recordingFiles } from '../service/recording';
import { type Cast, sampleCast } from './session/cast';
import { record } from './session/recorder';
import { type Outing, sail } from './session/sailor';

const MINUTE = 60;

/** An evening race on Lake Galvė, all of it inside a circle of 450 m about `origin`. */
const sampleOuting: Outing = {
  seed: 7,
  origin: [54.6575, 24.9385],
  seconds: 45 * MINUTE,
  gun: 8 * MINUTE,
  laps: 2,
  cast: sampleCast,
  capsize: { boat: 'ltu-866', after: 28 * MINUTE, seconds: 80 },
};

/** Writes the sample session: the service's recording, and the tacks and gybes that were truly sailed. */
export async function make(outDir: string): Promise<void> {
  const truth = sail(sampleOuting);
  const { fixes, jolts, ...session } = record(truth);
  const files = {
    [recordingFiles.session]: session,
    [recordingFiles.fixes]: fixes,
    [recordingFiles.jolts]: jolts,
    'manoeuvres.json': truth.manoeuvres.map(({ boat, kind, t }) => ({
      boat,
      kind,
      t_ms: Math.round(t * 1000),
    })),
  };
  await mkdir(outDir, { recursive: true });
  await Promise.all(
    Object.entries(files).map(([name, content]) => writeFile(join(outDir, name), JSON.stringify(content))),
  );
}

/** A big fleet over hours, for measuring: the same sailors, lap after lap. Nothing of it is shipped. */
export function makeLargeSession(boats = 60, hours = 3): Recording {
  const cast: Cast = {
    ...sampleCast,
    optimists: Array.from({ length: boats - 7 }, (_, i) => `ltu-${100 + i}`),
  };
  return record(
    sail({ ...sampleOuting, seconds: hours * 60 * MINUTE, laps: hours * 6, cast, capsize: null }),
  );
}
