import { isRecord } from '#base/checks';
import type { Api } from '#session/api';
import { type RequestOptions, request, successOf } from '#session/request';

/** A request for videos carries only the viewer's sign-in, not the further headers of the page's other reads. */
export function signedRequest<Result>(
  address: string,
  token: string,
  take: (answer: Response) => Result | Promise<Result>,
  { headers, ...options }: RequestOptions = {},
): Promise<Result> {
  const signed = token ? { ...headers, Authorization: `Bearer ${token}` } : headers;
  return request(address, take, { ...options, headers: signed });
}

/** What else there is to say to the service than a method and a path. */
export interface Words {
  query?: string;
  /** Sent as JSON. */
  body?: object;
  /** Sent as they are. */
  bytes?: Blob;
  signal?: AbortSignal;
  /** As long as it takes, unless given. */
  timeoutMs?: number;
}

export type Answer = Readonly<Record<string, unknown>>;

/** The service refused or broke; its own words are the message. No answer, or one from elsewhere, is an error of
 *  another kind. */
export class VideoError extends Error {
  override name = 'VideoError';

  constructor(
    readonly status: number,
    readonly answer: Answer,
  ) {
    super(String(answer.error || answer.detail || `HTTP ${status}`));
  }
}

/** The longest that a browser's timer takes: bytes on a slow line take the time they take. */
const NO_TIMEOUT_MS = 2 ** 31 - 1;

/** Writes about the session's videos. */
export class VideoService {
  constructor(
    private readonly api: Api,
    private readonly token: () => string,
  ) {}

  /** `path` stands below the session's address. */
  send(
    method: string,
    path: string,
    { query = '', body, bytes, signal, timeoutMs = NO_TIMEOUT_MS }: Words = {},
  ): Promise<Answer> {
    return signedRequest(this.api.url(path) + query, this.token(), readAnswer, {
      method,
      headers: contentType(body, bytes),
      body: bytes ?? (body && JSON.stringify(body)),
      signal,
      timeoutMs,
    });
  }
}

export function clipPath(id: string, what = ''): string {
  return `/videos/${encodeURIComponent(id)}${what}`;
}

function contentType(body?: object, bytes?: Blob): Record<string, string> {
  if (bytes) return { 'Content-Type': 'application/octet-stream' };
  return body ? { 'Content-Type': 'application/json' } : {};
}

async function readAnswer(response: Response): Promise<Answer> {
  const said = response.ok ? await successOf(response) : await response.json().catch(() => null);
  const answer = isRecord(said) ? said : {};
  if (!response.ok) throw new VideoError(response.status, answer);
  return answer;
}
