import type { SignIn } from '#account/signin';
import type { Api } from '#session/api';
import { request } from '#session/request';
import type { Saved } from './types';

/** A record of the service, as it came. */
export type Held = Readonly<Record<string, unknown>>;

export interface Write {
  method: 'PATCH' | 'PUT' | 'POST';
  /** Below the session's address. */
  path: string;
  body: object;
  /** Reads what the service holds now, and answers it where it is what was written. */
  look(): Promise<Held | null>;
}

export interface Sent extends Saved {
  /** The service's own reason for a refusal; empty when it gave none. */
  detail: string;
  /** What the service answered, or was found to hold. */
  held: Held | null;
}

const NO_ANSWER: Sent = { ok: false, status: 0, detail: '', held: null };

/** Writes, and finds out what became of it: where no clear answer came, what the service holds is what counts. */
export async function send(
  { api, signIn }: { api: Api; signIn: SignIn },
  { method, path, body, look }: Write,
): Promise<Sent> {
  const options = {
    method,
    headers: { Authorization: `Bearer ${signIn.token()}`, 'Content-Type': 'application/json' },
    body: JSON.stringify(body),
  };
  const sent = await request(api.url(path), readAnswer, options).catch(() => NO_ANSWER);
  if (isClear(sent)) return sent;
  const held = await look().catch(() => null);
  if (held) return { ...sent, ok: true, held };
  return sent.ok ? NO_ANSWER : sent;
}

async function readAnswer(answer: Response): Promise<Sent> {
  const json: unknown = await answer.json().catch(() => null);
  const held = typeof json === 'object' ? (json as Held | null) : null;
  const detail = typeof held?.detail === 'string' ? held.detail : '';
  return { ok: answer.ok, status: answer.status, detail, held };
}

/** A gateway may give up on a write that is done after all, and a café's network says yes to everything. */
function isClear({ ok, status, held }: Sent): boolean {
  return ok ? held !== null : status >= 400 && status < 500;
}

export function mayNot({ status }: Saved): boolean {
  return status === 401 || status === 403;
}
