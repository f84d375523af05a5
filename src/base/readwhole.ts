/** A read fails after so long without a byte. As long as something comes, it may take any time. */
const SILENCE_MS = 15_000;

/** When any of the reads last received something. A browser opens only a few connections at once, and a read that waits
 *  for a free one must not fail: the silence is counted over all reads together. */
let heardAt = Number.NEGATIVE_INFINITY;

/** An answer other than the file. */
export class AnswerError extends Error {
  override name = 'AnswerError';

  constructor(
    address: string,
    readonly status: number,
  ) {
    super(`${address}: HTTP ${status}`);
  }
}

/** Reads a file to its last byte, so that using the answer can neither fail nor hang. Gives up when the line falls
 *  silent. */
export async function readWhole(
  address: string,
  { signal, ...init }: Pick<RequestInit, 'signal' | 'credentials' | 'cache'> = {},
): Promise<Response> {
  const abort = new AbortController();
  const end = () => abort.abort();
  signal?.addEventListener('abort', end);
  const beganAt = performance.now();
  const listen = () => {
    const leftMs = Math.max(beganAt, heardAt) + SILENCE_MS - performance.now();
    if (leftMs > 0) silence = setTimeout(listen, leftMs);
    else end();
  };
  let silence: ReturnType<typeof setTimeout> | undefined;
  listen();
  try {
    const answer = await fetch(address, { credentials: 'omit', ...init, signal: abort.signal });
    // Networks that want a sign-in first answer everything with a page of their own, and call it a success.
    const isPage = /html/i.test(answer.headers.get('content-type') ?? '');
    if (!answer.ok || isPage) throw new AnswerError(address, answer.status);
    const reader = answer.body!.getReader();
    const pieces: Uint8Array<ArrayBuffer>[] = [];
    for (;;) {
      heardAt = performance.now();
      const { done, value } = await reader.read();
      if (done) return new Response(new Blob(pieces));
      pieces.push(value);
    }
  } finally {
    clearTimeout(silence);
    signal?.removeEventListener('abort', end);
    abort.abort();
  }
}
