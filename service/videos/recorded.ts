import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import type { FilmedClip } from '../recording';
import type { Session } from '../session/session';
import type { Clip } from '../state';

/** The clips of the sample session: `clips.json` lists them, the videos and a still picture of each lie beside it. */
export async function readClips(folder: string): Promise<FilmedClip[]> {
  try {
    return JSON.parse(await readFile(join(folder, 'clips.json'), 'utf8'));
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code === 'ENOENT') return [];
    throw error;
  }
}

/** A session's clips by their ids: the recording's, and what was written on them or uploaded. */
export function clipsOf({ entry, recording, start, edits }: Session): Record<string, Clip> {
  const filmed = entry.clips ? (recording.clips ?? []) : [];
  return {
    ...Object.fromEntries(filmed.map((clip) => [clip.name, recordedClip(clip, start)])),
    ...edits.clips,
  };
}

function recordedClip({ name, boat, t_ms, ...film }: FilmedClip, start: number): Clip {
  const { dur_s, hfov_deg, w, h, whistles } = film;
  return {
    name: `${name}.mp4`,
    file: `${name}.mp4`,
    isRecorded: true,
    poster: `${name}.jpg`,
    boat,
    t0_ms: start + t_ms,
    dur_s,
    hfov_deg,
    w,
    h,
    has_audio: true,
    whistles: [...whistles],
    error: '',
    failed: false,
    work: null,
    silenced_ms: null,
    hidden: false,
    deleted_ms: null,
    before: null,
  };
}
