import { request } from '#session/request';
import { keepMark, readMarks } from './marks';
import { solve } from './solve';
import { failText, pageLanguage, waitText } from './texts';
import { turnstileToken } from './turnstile';

export interface AuthPostOptions {
  /** The page's own unless another is handed in. */
  fetch?: typeof fetch;
  /** The page's own unless another is handed in. */
  lang?: string;
  /** Told "checking" while the service's challenge is worked on. */
  onStatus?(status: 'checking'): void;
}

export interface AuthPostResult {
  ok: boolean;
  /** Of the last answer. */
  status: number;
  /** The last answer's body; null when it is not JSON. */
  // biome-ignore lint/suspicious/noExplicitAny: each path has an answer of its own.
  json: any;
  /** Seconds until the next try; 0 for none. */
  wait: number;
  /** A sentence for the viewer, where the gate has one. */
  text: string;
}

type Answer = Pick<AuthPostResult, 'status' | 'json'> & { retryAfter: string | null };
type Fields = Record<string, unknown>;

const ROUNDS = 3;
const USUAL_WAIT_S = 60;

/** Sends a sign-in and passes the checks that the service asks for on the way. Fails only without an answer. */
export async function authPost(
  base: string,
  path: string,
  body: Fields,
  { fetch: read, lang = pageLanguage(), onStatus }: AuthPostOptions = {},
): Promise<AuthPostResult> {
  const marks = path.endsWith('/login') ? readMarks() : [];
  const known = marks.length ? { device_marks: marks } : {};
  let proof: Fields = {};
  for (let round = 1; ; round++) {
    const answer = await post(base + path, { ...body, ...proof, ...known }, read);
    const { status, json } = answer;
    if (!isChallenge(answer)) return judge(answer, lang);
    if (round < ROUNDS) {
      onStatus?.('checking');
      proof = await prove(json, lang);
    }
    if (round === ROUNDS || !Object.keys(proof).length) {
      return { ok: false, status, json, wait: 0, text: failText(lang) };
    }
  }
}

function post(address: string, body: Fields, read?: typeof fetch): Promise<Answer> {
  return request(
    address,
    async (answer) => ({
      status: answer.status,
      json: await answer.json().catch(() => null),
      retryAfter: answer.headers.get('Retry-After'),
    }),
    { method: 'POST', headers: { 'Content-Type': 'application/json' }, body: JSON.stringify(body), read },
  );
}

function isChallenge({ status, json }: Answer): boolean {
  return status === 428 && json?.code === 'challenge_required' && typeof json.challenge === 'string';
}

async function prove({ challenge, turnstile }: { challenge: string; turnstile?: unknown }, lang: string) {
  const token = typeof turnstile === 'string' && turnstile ? await turnstileToken(turnstile, lang) : null;
  const pow = await solve(challenge);
  return { ...(token && { cf_turnstile: token }), ...(pow && { pow }) };
}

function judge(answer: Answer, lang: string): AuthPostResult {
  const { status, json } = answer;
  if (status >= 200 && status < 300) {
    keepMark(json?.device_mark);
    return { ok: true, status, json, wait: 0, text: '' };
  }
  if (status !== 429) {
    const wait = Math.max(0, Math.ceil(Number(json?.retry_after) || 0));
    return { ok: false, status, json, wait, text: '' };
  }
  const wait = Math.max(1, Math.ceil(lockedSeconds(answer)));
  return { ok: false, status, json, wait, text: waitText(wait, lang) };
}

function lockedSeconds({ json, retryAfter }: Answer): number {
  const [, told] = /locked for\s(\d+)s/.exec(String(json?.detail)) ?? [];
  return Number(json?.retry_after) || Number(retryAfter) || Number(told) || USUAL_WAIT_S;
}
