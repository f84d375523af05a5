import type { IncomingMessage, ServerResponse } from 'node:http';
import { isRecord } from '#base/checks';

interface RefusalBody {
  /** A plain sentence. */
  detail?: string;
  /** Tells pages why a reader is refused. */
  reason?: string;
  retry_after?: number;
  /** What an upload lacks before it is complete. */
  missing?: [number, number][];
  code?: 'challenge_required';
  challenge?: string;
  turnstile?: null;
}

/** An answer that is not a success. */
export class Refusal extends Error {
  readonly status: number;
  readonly body: RefusalBody;

  constructor(status: number, detail?: string, more: Omit<RefusalBody, 'detail'> = {}) {
    super(detail ?? `Refused with ${status}`);
    this.status = status;
    this.body = { detail, ...more };
  }
}

const LARGEST_BODY = 64 * 1024;

/** The request's body as a record; a missing body reads as an empty one. */
export async function readRecord(req: IncomingMessage): Promise<Record<string, unknown>> {
  let size = 0;
  const pieces: Buffer[] = [];
  // Destroying the request would take the connection along, and the refusal with it.
  for await (const piece of req.iterator({ destroyOnReturn: false })) {
    size += (piece as Buffer).length;
    if (size > LARGEST_BODY) throw new Refusal(413, 'The request is too large.');
    pieces.push(piece as Buffer);
  }
  if (size === 0) return {};
  let parsed: unknown;
  try {
    parsed = JSON.parse(Buffer.concat(pieces).toString('utf8'));
  } catch {
    throw new Refusal(400, 'The body is not JSON.');
  }
  if (!isRecord(parsed)) throw new Refusal(422, 'The body must be an object.');
  return parsed;
}

/** Pages may be served from another origin than the service; nothing here goes by cookies. */
export const openToAllOrigins = {
  'Access-Control-Allow-Origin': '*',
  'Access-Control-Allow-Headers': 'Authorization, Content-Type, X-Client, X-Replay-Token, X-Share-Token',
  'Access-Control-Allow-Methods': 'GET, POST, PUT, PATCH, DELETE',
  'Access-Control-Expose-Headers': 'Retry-After',
  'Access-Control-Max-Age': '600',
};

export function sendJson(res: ServerResponse, status: number, body: unknown): void {
  sendText(res, status, JSON.stringify(body), 'application/json');
}

export function sendText(res: ServerResponse, status: number, text: string, type: string): void {
  res.writeHead(status, {
    ...openToAllOrigins,
    'Content-Type': type,
    'Cache-Control': 'no-store',
    'X-Content-Type-Options': 'nosniff',
    'Content-Length': Buffer.byteLength(text),
  });
  res.end(text);
}

export function sendRefusal(res: ServerResponse, refusal: Refusal): void {
  const wait = refusal.body.retry_after;
  if (wait) res.setHeader('Retry-After', String(wait));
  // An upload that was refused half-way would otherwise be read as the next request.
  if (refusal.status === 413) res.setHeader('Connection', 'close');
  sendJson(res, refusal.status, refusal.body);
}

export function sendPreflight(res: ServerResponse): void {
  res.writeHead(204, openToAllOrigins).end();
}
