export const BLOCK_BYTES = 64;
const ROUNDS = 64;
/** A message ends with a marking byte and its length in eight more. */
const END_BYTES = 9;

/** The standard takes its constants from the roots of the first primes. */
const PRIMES = firstPrimes(ROUNDS);
const START = Int32Array.from(PRIMES.slice(0, 8), (prime) => fractionBits(Math.sqrt(prime)));
const ROUND_KEYS = Int32Array.from(PRIMES, (prime) => fractionBits(Math.cbrt(prime)));

const scratchSchedule = new Int32Array(ROUNDS);

/** The digest of a text of one byte per character: of each character its low 8 bits. */
export function sha256(text: string): Uint8Array {
  const message = bytesOf(text);
  const state = startState();
  const whole = absorbBlocks(state, message);
  const tail = new Uint8Array(2 * BLOCK_BYTES);
  tail.set(message.subarray(whole));
  absorbEnd(state, tail, message.length - whole, message.length);

  const digest = new DataView(new ArrayBuffer(32));
  for (const [i, word] of state.entries()) digest.setInt32(4 * i, word);
  return new Uint8Array(digest.buffer);
}

export function zeroBits(bytes: Uint8Array): number {
  const first = bytes.findIndex((byte) => byte !== 0);
  return first < 0 ? 8 * bytes.length : 8 * first + Math.clz32(bytes[first]!) - 24;
}

export function bytesOf(text: string): Uint8Array {
  return Uint8Array.from({ length: text.length }, (_, i) => text.charCodeAt(i));
}

export function startState(): Int32Array {
  return START.slice();
}

/** Takes up a message's whole blocks; answers how many bytes those are. */
export function absorbBlocks(state: Int32Array, message: Uint8Array): number {
  const whole = message.length - (message.length % BLOCK_BYTES);
  for (let at = 0; at < whole; at += BLOCK_BYTES) compress(state, message, at);
  return whole;
}

/** Takes up what is left of a message: the first `length` bytes of `tail`, which has room for two blocks. */
export function absorbEnd(state: Int32Array, tail: Uint8Array, length: number, messageLength: number): void {
  const end = length + END_BYTES <= BLOCK_BYTES ? BLOCK_BYTES : 2 * BLOCK_BYTES;
  tail.fill(0, length, end);
  tail[length] = 0x80;
  for (let i = 1, bits = messageLength * 8; bits; i++, bits >>>= 8) tail[end - i] = bits;
  for (let at = 0; at < end; at += BLOCK_BYTES) compress(state, tail, at);
}

function compress(state: Int32Array, bytes: Uint8Array, at: number): void {
  const w = scratchSchedule;
  for (let i = 0; i < 16; i++, at += 4) {
    w[i] = (bytes[at]! << 24) | (bytes[at + 1]! << 16) | (bytes[at + 2]! << 8) | bytes[at + 3]!;
  }
  for (let i = 16; i < ROUNDS; i++) {
    const early = w[i - 15]!;
    const late = w[i - 2]!;
    const mixedEarly = turn(early, 7) ^ turn(early, 18) ^ (early >>> 3);
    const mixedLate = turn(late, 17) ^ turn(late, 19) ^ (late >>> 10);
    w[i] = w[i - 16]! + mixedEarly + w[i - 7]! + mixedLate;
  }

  let a = state[0]!;
  let b = state[1]!;
  let c = state[2]!;
  let d = state[3]!;
  let e = state[4]!;
  let f = state[5]!;
  let g = state[6]!;
  let h = state[7]!;
  for (let i = 0; i < ROUNDS; i++) {
    const chosen = (e & f) ^ (~e & g);
    const most = (a & b) ^ (a & c) ^ (b & c);
    const one = h + (turn(e, 6) ^ turn(e, 11) ^ turn(e, 25)) + chosen + ROUND_KEYS[i]! + w[i]!;
    const two = (turn(a, 2) ^ turn(a, 13) ^ turn(a, 22)) + most;
    h = g;
    g = f;
    f = e;
    e = (d + one) | 0;
    d = c;
    c = b;
    b = a;
    a = (one + two) | 0;
  }
  state[0]! += a;
  state[1]! += b;
  state[2]! += c;
  state[3]! += d;
  state[4]! += e;
  state[5]! += f;
  state[6]! += g;
  state[7]! += h;
}

function turn(word: number, bits: number): number {
  return (word >>> bits) | (word << (32 - bits));
}

/** The first 32 bits behind the point. */
function fractionBits(value: number): number {
  return ((value % 1) * 2 ** 32) | 0;
}

function firstPrimes(count: number): number[] {
  const primes: number[] = [];
  for (let n = 2; primes.length < count; n++) {
    if (primes.every((prime) => n % prime !== 0)) primes.push(n);
  }
  return primes;
}
