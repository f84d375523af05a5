import { absorbBlocks, absorbEnd, BLOCK_BYTES, bytesOf, startState } from './sha256';

/** No search goes on for longer than this many counters. */
export const MOST_TRIES = 2 ** 26;

const ZERO = 48;

/** The first counter, from `from` on, whose digest behind the challenge begins with as many zero bits as the challenge's
 *  third field wants; null when `max` counters hold none. */
export function solveRange(challenge: string, from = 0, max = MOST_TRIES): number | null {
  const bits = Number(challenge.split('.')[2]);
  const prefix = bytesOf(`${challenge}:`);
  const begun = startState();
  // What all tries begin with is hashed once.
  const whole = absorbBlocks(begun, prefix);
  const left = prefix.length - whole;
  const tail = new Uint8Array(2 * BLOCK_BYTES);
  tail.set(prefix.subarray(whole));

  const state = startState();
  for (let counter = from; counter < from + max; counter++) {
    const length = writeDecimal(tail, left, counter);
    state.set(begun);
    absorbEnd(state, tail, length, whole + length);
    if (leadingZeros(state) >= bits) return counter;
  }
  return null;
}

/** Answers where the number ends. */
function writeDecimal(bytes: Uint8Array, at: number, value: number): number {
  let end = at + 1;
  for (let rest = value; rest >= 10; rest = Math.floor(rest / 10)) end++;
  for (let i = end - 1, rest = value; i >= at; i--, rest = Math.floor(rest / 10))
    bytes[i] = ZERO + (rest % 10);
  return end;
}

function leadingZeros(words: Int32Array): number {
  let zeros = 0;
  for (const word of words) {
    zeros += Math.clz32(word);
    if (word !== 0) break;
  }
  return zeros;
}
