import type { Span } from '#base/span';
import { tryAgain, WHILE_WAITING } from '#base/tryagain';
import type { Api } from '#session/api';
import type { Tracks } from '#session/tracks';
import { CHUNK_MS } from '#session/tracks/samples';
import { readWindow } from '#session/tracks/window';
import { KeyedError } from '../failure';

/** Read on each side and thrown away: a window's edge seconds can come out metres off. */
const PAD_MS = 30_000;
const TIMEOUT_MS = 60_000;

/** Sees to it that the store holds the 1 s tracks of a span; what it holds already is not read again. */
export async function readDetail(api: Api, tracks: Tracks, [from, to]: Span): Promise<void> {
  const missing: number[] = [];
  for (let chunk = tracks.chunkStart(from); chunk <= to; chunk += CHUNK_MS) {
    if (tracks.chunks.get(chunk) !== 'ok') missing.push(chunk);
  }
  if (!missing.length) return;
  const first = missing[0]!;
  const end = missing.at(-1)! + CHUNK_MS;
  const path = `/window?from=${first - PAD_MS}&to=${end + PAD_MS}&step=1`;
  try {
    // Kept in the store alone: the answer is large.
    const read = () => readWindow(api, path, { cache: false, timeoutMs: TIMEOUT_MS });
    const win = await tryAgain(read, WHILE_WAITING);
    tracks.ingest(win, tracks.fine, first, end);
  } catch (error) {
    throw new KeyedError('sessFail', error);
  }
  for (const chunk of missing) tracks.chunks.set(chunk, 'ok');
  tracks.version++;
}
