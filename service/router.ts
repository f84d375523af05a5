import type { IncomingMessage } from 'node:http';
import { Refusal } from './http';
import type { Reader } from './reader';

/** One request as the routes see it. */
export interface Call {
  /** The named parts of the path. */
  params: Record<string, string>;
  query: URLSearchParams;
  /** The network address that asks. */
  address: string;
  reader: Reader;
  /** The service's clock, epoch ms. */
  now: number;
  /** The origin of the page that asks. */
  site: string;
  body(): Promise<Record<string, unknown>>;
  /** The body as it comes in, for bytes that are no record. */
  stream: IncomingMessage;
}

type Handler = (call: Call) => unknown;

/** "GET /sessions/:id/bounds" and the like, below /v1; the game's relay has whole addresses. */
export type Routes = Record<string, Handler>;

export type Router = (method: string, path: string) => { handler: Handler; params: Record<string, string> };

/** What ids in a path look like; a route doesn't fit a path with anything else there. */
const partForm = /^[\w.-]{1,64}$/;

export function makeRouter(routes: Routes): Router {
  const known = Object.entries(routes).map(([route, handler]) => {
    const [method, path] = route.split(' ') as [string, string];
    return { method, parts: path.split('/').slice(1), handler };
  });

  return (method, path) => {
    const parts = decode(path);
    const here = known.filter((route) => fits(route.parts, parts));
    if (!here.length) throw new Refusal(404, 'There is nothing at this address.');
    const route = here.find((one) => one.method === method);
    if (!route) throw new Refusal(405, `${method} is not answered here.`);
    const named = route.parts.flatMap((part, i) => (part[0] === ':' ? [[part.slice(1), parts[i]!]] : []));
    return { handler: route.handler, params: Object.fromEntries(named) };
  };
}

function fits(pattern: string[], parts: string[]): boolean {
  return (
    pattern.length === parts.length &&
    pattern.every((part, i) => (part[0] === ':' ? partForm.test(parts[i]!) : part === parts[i]))
  );
}

function decode(path: string): string[] {
  try {
    return path.split('/').slice(1).map(decodeURIComponent);
  } catch {
    throw new Refusal(400, 'The address cannot be read.');
  }
}
