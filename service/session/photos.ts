import { readFile } from 'node:fs/promises';
import type { IncomingMessage, ServerResponse } from 'node:http';
import { join } from 'node:path';
import send from 'send';
import { queryNumber } from '../fields';
import { openToAllOrigins, Refusal, sendRefusal } from '../http';
import type { Photo } from '../recording';
import type { Call } from '../router';
import { photosOf } from './frame';
import { type Session, shownBoats } from './session';

/** The photos of the sample session: `photos.json` lists them, the JPEG files lie beside it. */
export async function readPhotos(folder: string): Promise<Photo[]> {
  try {
    return JSON.parse(await readFile(join(folder, 'photos.json'), 'utf8'));
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code === 'ENOENT') return [];
    throw error;
  }
}

/** GET /captures: a boat's photos about a moment. They show faces, so only who may know the names gets them. */
export function captures(session: Session, { query, reader }: Call): unknown {
  if (reader.share || session.madeUpNames) throw new Refusal(403, 'Photos are for club members.');
  const boat = shownBoats(session).find(({ id }) => id === query.get('boat'));
  if (!boat) throw new Refusal(404, 'There is no such boat.');
  const at = queryNumber(query, 'at_ms');
  const span = queryNumber(query, 'span_s', { low: 1, high: 86_400, fallback: 300 }) * 1000;
  const limit = queryNumber(query, 'limit', { low: 1, high: 200, fallback: 48 });
  const from = Math.max(at - span, boat.from ?? session.first);
  const to = Math.min(at + span, boat.to ?? session.end);
  const taken = photosOf(session, boat.recorded.boat_id)
    .map(({ t_ms, file }) => ({ t_ms: session.start + t_ms, url: `/v1/photos/${file}` }))
    .filter(({ t_ms }) => t_ms >= from && t_ms <= to)
    .sort((a, b) => a.t_ms - b.t_ms);
  return { captures: taken.slice(0, limit) };
}

/** GET /photos/<file>: the picture itself; pages load it without saying who they are. */
export function sendPhoto(req: IncomingMessage, res: ServerResponse, root: string, file: string): void {
  const stream = send(req, file, { root, maxAge: '1h' });
  stream.on('headers', () => {
    for (const [name, value] of Object.entries(openToAllOrigins)) res.setHeader(name, value);
  });
  stream.on('error', () => sendRefusal(res, new Refusal(404, 'There is no such photo.')));
  stream.pipe(res);
}
