import { SERVICE } from './api/deployment';

export type RequestHeaders = Record<string, string>;

export interface RequestOptions extends Omit<RequestInit, 'headers' | 'credentials' | 'signal'> {
  headers?: RequestHeaders;
  /** For the whole answer, its body included. */
  timeoutMs?: number;
  /** Gives the request up early. */
  signal?: AbortSignal;
  /** The page's network unless another is handed in. */
  read?: typeof fetch;
}

const TIMEOUT_MS = 20_000;
const CREDENTIALS = new Set(['authorization', 'x-replay-token', 'x-share-token']);

/** One request and what `take` makes of its answer. Whoever signs a request sends it through here. */
export async function request<Result>(
  address: string,
  take: (answer: Response) => Result | Promise<Result>,
  { headers = {}, timeoutMs = TIMEOUT_MS, read = fetch, signal, ...init }: RequestOptions = {},
): Promise<Result> {
  const abort = new AbortController();
  const timer = setTimeout(() => abort.abort(), timeoutMs);
  signal?.addEventListener('abort', () => abort.abort(), { once: true });
  try {
    const answer = await read(address, {
      ...init,
      headers: headersFor(address, headers),
      credentials: 'omit',
      signal: abort.signal,
    });
    return await take(answer);
  } finally {
    clearTimeout(timer);
  }
}

/** A successful answer's JSON, to be handed in as `take`; null for any other answer and for one that is no JSON. */
export async function jsonOf<Body>(answer: Response): Promise<Body | null> {
  if (!answer.ok) return null;
  return answer.json().catch((error) => {
    if (error instanceof SyntaxError) return null;
    throw error;
  });
}

/** What a success of the service says; null for one without words for programs. Fails for a page, which is not from the
 *  service: a harbour's network may answer every request with a success and its log-in. */
export async function successOf(answer: Response): Promise<unknown> {
  const text = (await answer.text()).trim();
  if (text.startsWith('<')) throw new Error('A page came in place of an answer.');
  try {
    return JSON.parse(text);
  } catch {
    return null;
  }
}

/** The headers as this address may see them; for requests that `fetch` cannot make, such as an upload with progress. */
export function headersFor(address: string, headers: RequestHeaders): RequestHeaders {
  if (mayHoldTokens(address)) return headers;
  return Object.fromEntries(Object.entries(headers).filter(([name]) => !CREDENTIALS.has(name.toLowerCase())));
}

/** Whether a request to this address may carry the reader's sign-in: only to this page's own server, the service and
 *  this device. A link can name the server that a page reads from, and must not send anyone's sign-in to a stranger. */
export function mayHoldTokens(address: string): boolean {
  const page = globalThis.location;
  try {
    const { origin, protocol, hostname } = new URL(address, page?.href);
    if (origin === page?.origin || origin === SERVICE.apiOrigin) return true;
    return (
      hostname === 'localhost' || hostname === '127.0.0.1' || (protocol === 'https:' && isOurs(hostname))
    );
  } catch {
    return false;
  }
}

/** Whether a host is the service's own site or stands below it. */
export function isOurs(host: string): boolean {
  return host === SERVICE.webDomain || host.endsWith(`.${SERVICE.webDomain}`);
}
