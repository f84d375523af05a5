import { MOST_TRIES } from '#account/gate/search';
import { solveInSlices, solveInWorker } from '#account/gate/solve';
import { relayHello } from './hello';

interface Entry {
  token: Promise<string | null>;
  /** Epoch seconds. Without end while it is worked out, and where the relay asks for nothing. */
  until: number;
}

/** A version, a nonce, the zero bits that are wanted, when it runs out, and the relay's signature. */
const CHALLENGE = /^[^.]+\.[^.]+\.(\d{1,2})\.(\d{9,11})\.[^.]+$/;
/** A token that runs out sooner than this may do so on its way. */
const LEAST_LEFT_S = 60;

let entry: Entry | null = null;

/** The proof of work that the relay asks for, worked out once in the background and shared by all who send something.
 *  Null without a relay, and for one that asks for nothing. `fresh` is for when the relay refused the last one. */
export function powToken(fresh = false): Promise<string | null> {
  if (fresh || !entry || entry.until - Date.now() / 1000 <= LEAST_LEFT_S) entry = begin(fresh);
  return entry.token;
}

function begin(fresh: boolean): Entry {
  const begun: Entry = { token: Promise.resolve(null), until: Number.POSITIVE_INFINITY };
  begun.token = earn(begun, fresh).catch(() => {
    if (entry === begun) entry = null;
    return null;
  });
  return begun;
}

async function earn(begun: Entry, fresh: boolean): Promise<string | null> {
  const { on, pow } = await relayHello(fresh);
  const [, bits, until] = CHALLENGE.exec(pow) ?? [];
  // More bits than the search can find would only heat the phone.
  if (!on || !bits || 2 ** Number(bits) > MOST_TRIES) return null;
  const counter = await solveInWorker(pow).catch(() => solveInSlices(pow));
  begun.until = Number(until);
  return counter === null ? null : `${pow}.${counter}`;
}
