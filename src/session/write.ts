import { tryAgain } from '#base/tryagain';
import { t } from '#texts/lang';

/** Tells the viewer that it is not known yet whether a change was made; may return what removes that message. */
export type TellDoubt = () => (() => void) | undefined;

/** A change at the service whose answer may get lost on the way. */
export interface Write<Held> {
  /** Fails with an error that has the answer's `status`, or with the network's own. */
  send(): Promise<Held>;
  /** Reads what the service holds; null when that is not what was written. Fails where it cannot be read. */
  look(): Promise<Held | null>;
  /** `doubtText` has the words. */
  inDoubt: TellDoubt;
}

/** The viewer is told only of doubts that last longer: most are over before anybody could read of them, ms. */
const SAY_AFTER_MS = 1500;

/** Sends a write and finds out what became of it. A lost answer says nothing about the write itself, so then what the
 *  service holds is what counts, however long it takes until that can be read. Fails when it was not done. */
export async function settle<Held>({ send, look, inDoubt }: Write<Held>): Promise<Held> {
  const wasOffline = isOffline();
  try {
    return await send();
  } catch (failure) {
    // What was sent without a network has not left the device.
    if (isNotDone(failure) || (wasOffline && isOffline())) throw failure;
    const held = await untilAnswered(look, inDoubt);
    if (held === null) throw failure;
    return held;
  }
}

/** Reads until there is an answer, or a refusal; `inDoubt` is called when that takes a while. */
export async function untilAnswered<Answer>(
  read: () => Promise<Answer>,
  inDoubt: TellDoubt,
): Promise<Answer> {
  let takeBack: ReturnType<TellDoubt>;
  const timer = setTimeout(() => {
    takeBack = inDoubt();
  }, SAY_AFTER_MS);
  try {
    return await tryAgain(read);
  } finally {
    clearTimeout(timer);
    takeBack?.();
  }
}

export function doubtText(): string {
  return t(
    'The connection broke: it is not known yet whether this was done. The page looks again as soon as it can.',
  );
}

/** True for every 4xx answer, also 429: the service has changed nothing. */
export function isNotDone(error: unknown): boolean {
  const status = (error as { status?: number } | null)?.status ?? 0;
  return status >= 400 && status < 500;
}

function isOffline(): boolean {
  return globalThis.navigator?.onLine === false;
}
