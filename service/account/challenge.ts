import { createHash, randomBytes } from 'node:crypto';
import { isSealed, seal } from './seal';

/** Leading zero bits that a solution needs: a blink for a page, a price for whoever guesses by the thousand. */
const BITS = 14;
const VALID_S = 300;

/** Proof of work: a puzzle that a page solves before another try to sign in is judged. Each can be used once. */
export class Challenges {
  /** Solved ones by their text, with when they run out, in seconds. */
  private readonly spent = new Map<string, number>();

  constructor(
    private readonly secret: () => string,
    private readonly now: () => number,
  ) {}

  make(): string {
    const expiry = Math.floor(this.now() / 1000) + VALID_S;
    return seal(`a1.${randomBytes(8).toString('hex')}.${BITS}.${expiry}`, this.secret());
  }

  /** Takes a solution: the challenge, a dot, and the counter that solves it. */
  accept(solution: string): boolean {
    const [, challenge = '', counter = ''] = /^(a1\..*)\.(\d{1,9})$/.exec(solution) ?? [];
    const expiry = Number(challenge.split('.')[3]);
    const nowS = this.now() / 1000;
    for (const [old, until] of this.spent) if (until < nowS) this.spent.delete(old);
    if (!isSealed(challenge, this.secret()) || expiry < nowS || this.spent.has(challenge)) return false;
    if (!isSolved(challenge, counter, BITS)) return false;
    this.spent.set(challenge, expiry);
    return true;
  }
}

/** Whether the digest of both begins with so many zero bits. */
export function isSolved(challenge: string, counter: string, bits: number): boolean {
  const hash = createHash('sha256').update(`${challenge}:${counter}`).digest();
  return hash.readUInt32BE() >>> (32 - bits) === 0;
}
