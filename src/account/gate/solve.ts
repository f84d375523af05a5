import { MOST_TRIES, solveRange } from './search';
import SearchWorker from './search.worker?worker&inline';

const CHALLENGE = /^a1\.[0-9a-f]{16}\.\d{1,2}\.\d{9,11}\.[\w-]{22}$/;
/** Some hundredths of a second on an old phone. */
const SLICE = 2048;

/** The proof that a challenge asks for; null for one of another form, or when there is none to be found. */
export async function solve(challenge: string): Promise<string | null> {
  if (!CHALLENGE.test(challenge)) return null;
  const counter = await solveInWorker(challenge).catch(() => solveInSlices(challenge));
  return counter === null ? null : `${challenge}.${counter}`;
}

/** Fails when the browser has no worker to give. */
export function solveInWorker(challenge: string): Promise<number | null> {
  return new Promise<number | null>((resolve, reject) => {
    const worker = new SearchWorker();
    const end = () => worker.terminate();
    worker.onmessage = ({ data }) => {
      end();
      resolve(data);
    };
    worker.onerror = () => {
      end();
      reject(new Error('The background search failed.'));
    };
    worker.postMessage(challenge);
  });
}

/** The same search on the page's own thread, which gets its turns in between. */
export async function solveInSlices(challenge: string): Promise<number | null> {
  for (let from = 0; from < MOST_TRIES; from += SLICE) {
    const counter = solveRange(challenge, from, SLICE);
    if (counter !== null) return counter;
    await new Promise((resolve) => setTimeout(resolve));
  }
  return null;
}
