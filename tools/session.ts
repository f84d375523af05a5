/*
 * Sails one fixed outing and writes it to a folder as JSON: the recording split over the files the
 * service reads, and beside it the manoeuvres as sailed, which a test holds against what the
 * finder sees.
 */
import { mkdir, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { recordingFiles } from '../service/recording';
import { sampleCast } from './session/cast';
import { record } from './session/recorder';
import { type Outing, sail } from './session/sail';

/**
 * The outing's times are in seconds.
 */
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
  // Fixes and jolts get files of their own; whatever else record returns goes into the session
  // file.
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
  // With recursive set, a folder that already exists is no error.
  await mkdir(outDir, { recursive: true });
  await Promise.all(
    Object.entries(files).map(([name, content]) => writeFile(join(outDir, name), JSON.stringify(content))),
  );
}
