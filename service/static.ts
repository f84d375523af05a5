import { existsSync } from 'node:fs';
import type { IncomingMessage, ServerResponse } from 'node:http';
import { join } from 'node:path';
import send from 'send';

/** Files below this address carry their content's hash in their name, so a browser may keep them. */
const HASHED_FILES = '/assets/';

/** Browsers would read such an address as another host's (`//host/…`) or another folder's (an encoded slash). */
const CROOKED = /^\/\/|%2f|%5c/i;

/** Packed forms that lie beside a file, the smallest first. */
const packings = [
  { coding: 'br', ending: '.br' },
  { coding: 'gzip', ending: '.gz' },
];

/** Serves the built site in `root`. */
export function createStatic(root: string): (req: IncomingMessage, res: ServerResponse) => void {
  return (req, res) => {
    if (req.method !== 'GET' && req.method !== 'HEAD') {
      return refuse(res, 405, 'Only GET and HEAD are answered here.');
    }
    const [path = '/', query] = (req.url ?? '/').split(/\?(.*)/s);
    if (CROOKED.test(path)) return refuse(res, 404, 'There is nothing at this address.');
    const address = path.replace(/\/$/, '/index.html');
    const packing = packings.find(
      ({ coding, ending }) =>
        !req.headers.range &&
        req.headers['accept-encoding']?.includes(coding) &&
        existsSync(join(root, address + ending)),
    );

    // A reload sends `no-cache`, for which `send` would send the whole file although the browser's copy is still good.
    delete req.headers['cache-control'];
    const stream = send(req, address + (packing?.ending ?? ''), { root, cacheControl: false });
    stream.on('headers', () => {
      stream.type(address);
      if (packing) res.setHeader('Content-Encoding', packing.coding);
      res.setHeader('Vary', 'Accept-Encoding');
      res.setHeader('X-Content-Type-Options', 'nosniff');
      const kept = address.startsWith(HASHED_FILES);
      res.setHeader('Cache-Control', kept ? 'public, max-age=31536000, immutable' : 'no-cache');
    });
    stream.on('directory', () => {
      const folder = `${path}/${query === undefined ? '' : `?${query}`}`;
      res.writeHead(308, { Location: folder }).end();
    });
    stream.on('error', ({ status }: { status: number }) => {
      if (status === 416) refuse(res, 416, 'No such range.');
      else refuse(res, 404, 'There is nothing at this address.');
    });
    stream.pipe(res);
  };
}

function refuse(res: ServerResponse, status: number, sentence: string): void {
  if (res.headersSent) {
    res.destroy();
    return;
  }
  for (const name of res.getHeaderNames()) {
    if (name !== 'content-range') res.removeHeader(name);
  }
  res.writeHead(status, { 'Content-Type': 'text/plain; charset=utf-8' }).end(`${sentence}\n`);
}
