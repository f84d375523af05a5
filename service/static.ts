import { createReadStream, readdirSync, readFileSync, statSync } from 'node:fs';
import type { IncomingMessage, ServerResponse } from 'node:http';
import { extname, join, sep } from 'node:path';
import { pipeline } from 'node:stream';

const contentTypes: Record<string, string> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.css': 'text/css; charset=utf-8',
  '.json': 'application/json',
  '.glb': 'model/gltf-binary',
  '.svg': 'image/svg+xml',
  '.png': 'image/png',
  '.jpg': 'image/jpeg',
  '.webp': 'image/webp',
  '.woff2': 'font/woff2',
};

/** Files below this address carry their content's hash in their name, so a browser may keep them. */
const hashedFiles = 'assets/';

interface Site {
  /** `dist/release.json`'s time of change: a new one means a new release. */
  madeAt: number;
  /** Content hash by address. Only addresses in here are ever served. */
  hashes: Map<string, string>;
  /** Every file of the folder, packed forms included. */
  files: Set<string>;
}

/** Serves the built site in `root`, going by its release manifest. */
export function createStatic(root: string): (req: IncomingMessage, res: ServerResponse) => void {
  let site = readSite(root);

  return (req, res) => {
    if (req.method !== 'GET' && req.method !== 'HEAD') {
      return refuse(res, 405, 'Only GET and HEAD are answered here.', { Allow: 'GET, HEAD' });
    }
    if (site.madeAt !== changeTime(root)) site = readSite(root);

    const [path = '/', query] = (req.url ?? '/').split(/\?(.*)/s);
    const address = addressOf(path);
    if (site.hashes.has(`${address}/index.html`)) {
      const folder = `/${address}/${query === undefined ? '' : `?${query}`}`;
      res.writeHead(308, { Location: folder }).end();
      return;
    }
    const hash = site.hashes.get(address);
    if (hash === undefined) return refuse(res, 404, 'There is nothing at this address.');
    send(req, res, root, address, hash, site.files);
  };
}

function readSite(root: string): Site {
  const madeAt = changeTime(root);
  const manifest = readFileSync(join(root, 'release.json'), 'utf8');
  const release = JSON.parse(manifest) as Record<string, { h: string }>;
  const hashes = new Map(Object.entries(release).map(([address, file]) => [address, file.h]));
  hashes.set('release.json', String(madeAt));
  const files = readdirSync(root, { recursive: true }).map((file) => String(file).split(sep).join('/'));
  return { madeAt, hashes, files: new Set(files) };
}

function changeTime(root: string): number {
  return statSync(join(root, 'release.json'), { throwIfNoEntry: false })?.mtimeMs ?? 0;
}

/** The manifest's name for a request path; a folder stands for its document. */
function addressOf(path: string): string {
  try {
    return decodeURIComponent(path)
      .slice(1)
      .replace(/(^|\/)$/, '$1index.html');
  } catch {
    return '';
  }
}

function send(
  req: IncomingMessage,
  res: ServerResponse,
  root: string,
  address: string,
  hash: string,
  files: Set<string>,
): void {
  const ranged = req.headers.range !== undefined;
  const packing = ranged ? '' : packingFor(req.headers['accept-encoding'], address, files);
  const file = join(root, address + packing);
  const etag = `"${hash}${packing}"`;
  const headers: Record<string, string | number> = {
    ETag: etag,
    'Cache-Control': address.startsWith(hashedFiles) ? 'public, max-age=31536000, immutable' : 'no-cache',
    'Accept-Ranges': 'bytes',
    'X-Content-Type-Options': 'nosniff',
    Vary: 'Accept-Encoding',
  };
  if (req.headers['if-none-match']?.includes(etag)) {
    res.writeHead(304, headers).end();
    return;
  }

  const size = statSync(file).size;
  const range = ranged ? rangeOf(req, etag, size) : null;
  if (range === 'outside') {
    refuse(res, 416, 'No such range.', { 'Content-Range': `bytes */${size}` });
    return;
  }
  const { from, to } = range ?? { from: 0, to: size - 1 };

  headers['Content-Type'] = contentTypes[extname(address)] ?? 'application/octet-stream';
  headers['Content-Length'] = to - from + 1;
  if (packing) headers['Content-Encoding'] = packing === '.br' ? 'br' : 'gzip';
  if (range) headers['Content-Range'] = `bytes ${from}-${to}/${size}`;
  res.writeHead(range ? 206 : 200, headers);
  if (req.method === 'HEAD' || size === 0) {
    res.end();
    return;
  }
  pipeline(createReadStream(file, { start: from, end: to }), res, () => {});
}

function packingFor(accepted: string | undefined, address: string, files: Set<string>): '' | '.br' | '.gz' {
  const takes = (coding: string) =>
    (accepted ?? '').split(',').some((offer) => {
      const [name, weight] = offer.trim().split(/\s*;\s*q=/);
      return name === coding && Number(weight ?? 1) > 0;
    });
  if (takes('br') && files.has(`${address}.br`)) return '.br';
  return takes('gzip') && files.has(`${address}.gz`) ? '.gz' : '';
}

/** One byte range; anything this server does not split by is answered whole, as the protocol allows. */
function rangeOf(
  req: IncomingMessage,
  etag: string,
  size: number,
): { from: number; to: number } | 'outside' | null {
  const condition = req.headers['if-range'];
  const asked = /^bytes=(\d*)-(\d*)$/.exec(req.headers.range ?? '');
  if (!asked || (asked[1] === '' && asked[2] === '') || (condition && condition !== etag)) return null;
  const [, first = '', last = ''] = asked;
  const from = first === '' ? Math.max(0, size - Number(last)) : Number(first);
  const to = first === '' || last === '' ? size - 1 : Math.min(Number(last), size - 1);
  return from > to ? 'outside' : { from, to };
}

function refuse(
  res: ServerResponse,
  status: number,
  sentence: string,
  headers: Record<string, string> = {},
): void {
  res.writeHead(status, { 'Content-Type': 'text/plain; charset=utf-8', ...headers }).end(`${sentence}\n`);
}
