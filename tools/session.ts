import { mkdir, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { type Fix, type Recording, recordingFiles } from '../service/recording';
import { sampleCast } from './session/cast';
import { record } from './session/recorder';
import { type Outing, sail } from './session/sail';

const MINUTE = 60;

/** An evening race on Lake Galvė. */
const sampleOuting: Outing = {
  seed: 24,
  wind: { twd: 236, tws: 5.5 },
  seconds: 45 * MINUTE,
  gun: 8 * MINUTE,
  laps: 2,
  leg: 500,
  cast: sampleCast,
  swim: { boat: 'ltu-866', after: 69, seconds: 35 },
  tow: { boat: 'ltu-919', from: 42 * MINUTE },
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

/** Metres or so between a boat and its copy, as degrees of longitude. */
const ABREAST = 1e-4;

/** A big fleet over hours, for measuring: the sample again and again, side by side. Nothing of it is shipped. */
export function makeLargeSession(boats = 60, hours = 3): Recording {
  const sample = record(sail(sampleOuting));
  const round_ms = sample.length_ms + 1000;
  const rounds = Math.ceil((hours * 60 * MINUTE * 1000) / round_ms);
  const fleet = Array.from({ length: boats }, (_, i) => {
    const original = sample.boats[i % sampleCast.optimists.length]!;
    const copy = Math.floor(i / sampleCast.optimists.length);
    const fixes = Array.from({ length: rounds }, (_, round) =>
      sample.fixes[original.boat_id]!.map(
        ([t, lon, lat, ...rest]): Fix => [t + round * round_ms, lon + copy * ABREAST, lat, ...rest],
      ),
    ).flat();
    return { boat: { ...original, boat_id: `${original.boat_id}-${copy}`, trimmed: null }, fixes };
  });
  return {
    ...sample,
    length_ms: rounds * round_ms - 1000,
    boats: fleet.map(({ boat }) => boat),
    fixes: Object.fromEntries(fleet.map(({ boat, fixes }) => [boat.boat_id, fixes])),
    timelines: {},
    jolts: [],
  };
}
