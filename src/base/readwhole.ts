/** Slow lines may take their time over a large file, as long as something comes. */
const SILENCE_MS = 15_000;

/** When any read got something last. A browser makes few connections at once: who waits for one is not silent. */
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

/** A file with its last byte, so that nothing can fail or hang after it. Gives up when the line falls silent. */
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
