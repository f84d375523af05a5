import { readStored } from '#base/storage';
import { appReplayToken, appToken } from './api/appbridge';
import { SERVICE } from './api/deployment';
import { isOurs, mayHoldTokens, type RequestHeaders, request } from './request';

interface ReadOptions {
  timeoutMs?: number;
  /** Share one read per path; off, the read always goes to the server and is not kept. */
  cache?: boolean;
}

/** An answer other than a success. A read that timed out or found no network fails with an error without a status. */
export class ApiError extends Error {
  override name = 'ApiError';

  constructor(
    path: string,
    readonly status: number,
    /** Why the server refuses this reader; known for 401 and 403 only. */
    readonly reason?: string,
  ) {
    super(`${path}: HTTP ${status}`);
  }

  /** The session is there, but not for this reader. */
  get membersOnly(): boolean {
    return this.status === 401 || this.status === 403;
  }
}

/** The read client of one session. Parsed answers are shared by reference between all who ask for a cached path. */
export class Api {
  readonly cache = new Map<string, Promise<unknown>>();

  constructor(
    /** The API origin without a trailing slash; empty: the page's own. */
    readonly base: string,
    readonly sid: string,
  ) {}

  url(path: string): string {
    return `${this.base}/v1/sessions/${encodeURIComponent(this.sid)}${path}`;
  }

  /** The full address of something the API handed out. */
  abs(path: string): string {
    return /^https?:/.test(path) ? path : this.base + path;
  }

  json<Answer = unknown>(
    path: string,
    { timeoutMs = 20_000, cache = true }: ReadOptions = {},
  ): Promise<Answer> {
    const held = cache ? this.cache.get(path) : undefined;
    if (held) return held as Promise<Answer>;
    const read = this.read(path, timeoutMs);
    if (cache) {
      this.cache.set(path, read);
      read.catch(() => {
        if (this.cache.get(path) === read) this.cache.delete(path);
      });
    }
    return read as Promise<Answer>;
  }

  private read(path: string, timeoutMs: number): Promise<unknown> {
    const take = async (answer: Response) => {
      if (!answer.ok) throw new ApiError(path, answer.status, await refusalReason(answer));
      return answer.json();
    };
    return request(this.url(path), take, { headers: replayAuth(), timeoutMs });
  }
}

async function refusalReason(answer: Response): Promise<string | undefined> {
  if (answer.status !== 401 && answer.status !== 403) return undefined;
  const body = await answer.json().catch(() => null);
  return typeof body?.reason === 'string' ? body.reason : undefined;
}

const ORIGIN = /^https?:\/\/[\w.:-]+$/;

/** The API origin of this page; empty: the page's own. On the service's own site a link cannot name a stranger's. */
export function apiBase(): string {
  const host = globalThis.location?.hostname ?? '';
  const asked = addressValue('api');
  if (ORIGIN.test(asked) && (!isOurs(host) || mayHoldTokens(asked))) return asked;
  return isOurs(host) ? SERVICE.apiOrigin : '';
}

function addressValue(key: string): string {
  return new URLSearchParams(globalThis.location?.search ?? '').get(key) ?? '';
}

/** The token of this site's own sign-in, else the app's. */
export function signInToken(): string {
  return readStored('brisvane.utok') || appToken();
}

/** Headers of a reader who is signed in, or whose phone sailed in the session. */
export function memberHeaders(
  token: string | null | undefined,
  sid: string | null | undefined,
): RequestHeaders {
  const headers: RequestHeaders = {};
  if (token) headers.Authorization = `Bearer ${token}`;
  const replayToken = appReplayToken(sid);
  if (replayToken) headers['X-Replay-Token'] = replayToken;
  return headers;
}

type HeaderSource = () => RequestHeaders | null | undefined;

let headerSource: HeaderSource = () => memberHeaders(signInToken(), addressValue('session'));
let clientName = '';

/** Chooses who reads, for every later request of the page; anything but a function reads without credentials. */
export function setReplayAuth(source: HeaderSource | null | undefined): void {
  headerSource = typeof source === 'function' ? source : () => null;
}

export function setReplayClient(name?: string | null): void {
  clientName = name ?? '';
}

/** The headers for one read, asked for anew each time. */
export function replayAuth(): RequestHeaders {
  try {
    const headers = { ...headerSource() };
    if (clientName) headers['X-Client'] = clientName;
    return headers;
  } catch {
    return {};
  }
}
