import { randomBytes } from 'node:crypto';
import { isSolved } from '../account/challenge';
import { isSealed, seal } from '../account/seal';
import type { State } from '../state';
import type { Store } from '../store';
import { playerOfTicket } from './account';

/** Leading zero bits: a blink for a visitor, a price for whoever comes by the thousand. */
const BITS = 16;
const CHALLENGE_S = 1800;

/** What lets players in: a small proof of work once a visit, and a key to come back by after a lost connection. Both are
 *  signed, so that the relay need not remember them. */
export class Pass {
  constructor(
    private readonly store: Store<State>,
    private readonly now: () => number,
  ) {}

  /** Good for one network address. */
  challenge(address: string): string {
    return seal(
      `r1.${nonce()}.${BITS}.${Math.floor(this.now() / 1000) + CHALLENGE_S}`,
      this.secret + address,
    );
  }

  /** Takes the challenge, a dot, and the counter that solves it. */
  isPaid(token: string, address: string): boolean {
    const [, challenge = '', counter = ''] = /^(r1\..*)\.(\d{1,9})$/.exec(token) ?? [];
    const isOurs = isSealed(challenge, this.secret + address);
    return (
      isOurs && Number(challenge.split('.')[3]) >= this.now() / 1000 && isSolved(challenge, counter, BITS)
    );
  }

  /** Whether a ticket shows that its player is signed in. */
  isPlayer(ticket: string): boolean {
    return playerOfTicket(ticket, this.store.kept, this.now()) !== null;
  }

  resumeKey(): string {
    return seal(`k1.${nonce()}`, this.secret);
  }

  /** Whether this service made the key, even if the relay has been started again and knows no such player. */
  isResumeKey(key: string): boolean {
    return key.startsWith('k1.') && isSealed(key, this.secret);
  }

  private get secret(): string {
    return this.store.kept.secret;
  }
}

function nonce(): string {
  return randomBytes(8).toString('hex');
}
