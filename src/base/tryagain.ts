const FIRST_PAUSE_MS = 1000;
const LONGEST_PAUSE_MS = 30_000;
/** Refusals that pass: the server was busy, or waited too long. */
const PASSING = [408, 425, 429];

/** A file that can't be parsed may be the sign-in page of a café's network, and is asked for again. After so many
 *  tries, some minutes, it is taken for what the server really has. */
const MOST_NONSENSE = 10;

export interface Patience {
  /** No further try begins after so long, ms; one that goes on is never broken off. */
  forMs?: number;
  /** Ends it: nobody wants the result any more. */
  signal?: AbortSignal;
  /** Hears of every failure that is tried again. */
  onFail?: (error: unknown) => void;
}

/** For what somebody waits for, in front of the page. */
export const WHILE_WAITING: Patience = { forMs: 20_000 };

/** Does what can fail on a bad line until it succeeds: after growing pauses, and at once when the network returns.
 *  A server's clear no ends it, as do the signal and a file that can't be read time after time: then it fails with the
 *  last error. Each try must end by itself, as `readWhole` and `request` do. */
export async function tryAgain<Result>(
  work: (signal?: AbortSignal) => Promise<Result>,
  { signal, onFail, forMs = Number.POSITIVE_INFINITY }: Patience = {},
): Promise<Result> {
  const end = performance.now() + forMs;
  let pauseMs = FIRST_PAUSE_MS;
  let nonsense = 0;
  let goOn = () => {};
  const hurry = () => {
    pauseMs = FIRST_PAUSE_MS;
    goOn();
  };
  globalThis.addEventListener?.('online', hurry);
  signal?.addEventListener('abort', hurry);
  try {
    for (;;) {
      try {
        return await work(signal);
      } catch (error) {
        if (error instanceof SyntaxError) nonsense++;
        const isAnswer = isRefusal(error) || nonsense === MOST_NONSENSE;
        if (signal?.aborted || isAnswer || performance.now() + pauseMs > end) throw error;
        onFail?.(error);
        if (signal?.aborted) throw error;
        await new Promise<void>((resolve) => {
          const timer = setTimeout(resolve, pauseMs);
          goOn = () => {
            clearTimeout(timer);
            resolve();
          };
        });
        if (signal?.aborted) throw error;
        pauseMs = Math.min(2 * pauseMs, LONGEST_PAUSE_MS);
      }
    }
  } finally {
    globalThis.removeEventListener?.('online', hurry);
    signal?.removeEventListener('abort', hurry);
  }
}

/** What comes of some work in that time, else null. The work goes on: a late result can still mend the page. */
export function within<Result>(ms: number, work: Promise<Result>): Promise<Result | null> {
  return new Promise((resolve, reject) => {
    const timer = setTimeout(resolve, ms, null);
    work.then(resolve, reject).finally(() => clearTimeout(timer));
  });
}

/** Whether a server has said no, by the status that the error carries. */
export function isRefusal(error: unknown): boolean {
  const status = Number((error as { status?: unknown } | null)?.status);
  return status >= 400 && status < 500 && !PASSING.includes(status);
}
