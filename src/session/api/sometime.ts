import { tryAgain } from '#base/tryagain';
import { type Api, ApiError } from '../api';

/** After so many error answers the service is taken to have none. A broken line does not count. */
const MOST_FAILURES = 5;

/** For what a page shows as soon as it has it: reads until there is an answer, however long the line is down. Null
 *  where the service has none. */
export async function readSometime<Answer>(
  api: Pick<Api, 'json'>,
  path: string,
  options?: Parameters<Api['json']>[1],
): Promise<Answer | null> {
  const enough = new AbortController();
  let failures = 0;
  const onFail = (error: unknown) => {
    const isAnswer = error instanceof ApiError || error instanceof SyntaxError;
    if (isAnswer && ++failures === MOST_FAILURES) enough.abort();
  };
  const read = () => api.json<Answer | null>(path, options);
  return tryAgain(read, { signal: enough.signal, onFail }).catch(() => null);
}
