import { VideoError } from '../clips/service';
import { type Span, spansOf } from './chunks';

/** What an upload does after a request that failed. */
export type Next =
  | { how: 'send'; missing: readonly Span[] }
  /** The server holds it no more: from the start. */
  | { how: 'declare' }
  | { how: 'wait'; isBusy: boolean }
  | { how: 'stop' };

const TIMED_OUT = 408;
const TOO_MANY = 429;
const FULL = 507;

export function afterTrouble(error: unknown, isDeclared: boolean): Next {
  // Without an answer the connection is to blame.
  if (!(error instanceof VideoError)) return { how: 'wait', isBusy: false };
  const { status, answer } = error;
  const missing = spansOf(answer.missing);
  if (status === 409 && missing?.length) return { how: 'send', missing };
  if (status === 404 && isDeclared) return { how: 'declare' };
  if (status >= 500 || status === TIMED_OUT || status === TOO_MANY) {
    return { how: 'wait', isBusy: status === TOO_MANY || status === FULL };
  }
  return { how: 'stop' };
}
