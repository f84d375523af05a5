import { type Change, change, type Held } from '#account/change';
import { ServiceError } from '#account/service';
import type { ReplayPage } from '../page';
import type { Saved } from './types';

export type { Held } from '#account/change';

interface Write extends Pick<Change, 'look' | 'say'> {
  method: 'PATCH' | 'PUT' | 'POST';
  /** Below the session's address. */
  path: string;
  body: object;
}

export interface Sent extends Saved {
  /** The service's own reason for a refusal; empty when it gave none. */
  detail: string;
  /** What the service answered, or was found to hold. */
  held: Held | null;
}

/** Changes something of the session on show, and finds out what became of it. */
export async function send({ url, signIn }: ReplayPage, { path, ...write }: Write): Promise<Sent> {
  try {
    const held = await change(`/v1/sessions/${encodeURIComponent(url.session)}${path}`, {
      ...write,
      token: signIn.token(),
    });
    return { ok: true, status: 200, detail: '', held };
  } catch (error) {
    const { status, detail } = error instanceof ServiceError ? error : { status: 0, detail: '' };
    return { ok: false, status, detail, held: null };
  }
}

export function mayNot({ status }: Saved): boolean {
  return status === 401 || status === 403;
}
