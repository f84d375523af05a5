import { tryAgain } from '#base/tryagain';
import { request } from '#session/request';

/** What the game's relay says to a visitor before anything else. */
export interface RelayHello {
  /** There is one, and it is open. */
  on: boolean;
  /** It keeps statistics and accounts. */
  stats: boolean;
  /** The proof of work that it wants before it listens, as a challenge; empty for none. */
  pow: string;
  /** It is new enough for suggested places, and for rooms with a wind of their own. */
  anon_full: boolean;
  /** The visitor's country as the relay sees it, two capital letters; empty when it can't tell. */
  cc: string;
}

const ADDRESS = '/race/api/hello.json';
const NO_COUNTRY = 'ZZ';

let hello: Promise<RelayHello> | null = null;
let late: Promise<RelayHello> | null = null;
let isDown = false;

/** Asked once for the whole page; `fresh` asks again. Never fails: without an answer there is no relay. */
export function relayHello(fresh = false): Promise<RelayHello> {
  if (fresh || !hello) hello = read();
  return hello;
}

/** Like `relayHello`, but while there is no network it waits for it, however long that takes. */
export function lateHello(): Promise<RelayHello> {
  late ??= tryAgain(async () => {
    const answer = await relayHello(isDown);
    if (isDown) throw new Error('no network');
    return answer;
  });
  return late;
}

/** There is no network at all, as far as anybody can tell. */
export function relayOffline(): boolean {
  return isDown || !navigator.onLine;
}

async function read(): Promise<RelayHello> {
  const answer: unknown = await request(ADDRESS, (said) => (said.ok ? said.json() : null), {
    cache: 'no-store',
  }).then(
    (said) => {
      isDown = false;
      return said;
    },
    () => {
      isDown = true;
      return null;
    },
  );
  const { on, stats, pow, cc, ...more } = (answer ?? {}) as Record<string, unknown>;
  return {
    on: on === true,
    stats: stats !== false,
    pow: typeof pow === 'string' ? pow : '',
    anon_full: 'anon_full' in more,
    cc: typeof cc === 'string' && /^[A-Z]{2}$/.test(cc) && cc !== NO_COUNTRY ? cc : '',
  };
}
