/*
 * Checks e-mail and password against accounts held in memory and hands out tokens that the store
 * remembers by their digest. A sign-in passes the lock first, then the password check; a wrong
 * password adds to the name's failures, a right one clears them and stores a new token. Later
 * requests turn a token back into its user until it expires or is signed out. Users, salts and
 * failure counts last as long as the process, while tokens live in the store.
 */
import { createHash, randomBytes, scrypt, timingSafeEqual } from 'node:crypto';
import { readFileSync } from 'node:fs';
import { promisify } from 'node:util';
import { Refusal } from './http';
import type { State } from './state';
import type { Store } from './store';

export interface Account {
  email: string;
  password: string;
  role: 'coach' | 'admin' | 'sailor';
  club_code: string;
  display_name: string;
}

/** Who may sign in on a fresh clone. ACCOUNTS names a JSON file with a list of the same form to use instead. */
const sampleAccounts: Account[] = [
  {
    email: 'coach@ventrello.example',
    password: 'fair-winds',
    role: 'coach',
    club_code: 'BRISVANE',
    display_name: 'Sample Coach',
  },
  {
    email: 'sailor@ventrello.example',
    password: 'first-leg',
    role: 'sailor',
    club_code: 'BRISVANE',
    display_name: 'Sample Sailor',
  },
];

/**
 * Goes out in answers, so the password is left off here and taken out of the object in the
 * constructor.
 */
export type User = Omit<Account, 'password'> & { user_id: string };

const TOKEN_DAYS = 30;
const TRIES = 5;
const LOCK_S = 60;
/** Enough for every e-mail that is being guessed at once; the oldest is forgotten first. */
const MOST_WATCHED = 1000;

const hashPassword = promisify(scrypt) as (password: string, salt: Buffer, length: number) => Promise<Buffer>;

/** Signs people in. Only salted hashes of passwords and hashes of tokens are ever kept. */
export class Accounts {
  private readonly store: Store<State>;
  private readonly now: () => number;
  /**
   * Keyed by lower-case e-mail. The hash is kept as a promise, since a constructor can't wait for
   * scrypt; `signIn` awaits it.
   */
  private readonly users = new Map<string, { user: User; salt: Buffer; hash: Promise<Buffer> }>();
  private readonly failures = new Map<string, { count: number; lockedUntil: number }>();

  constructor(store: Store<State>, now: () => number, accounts: Account[]) {
    this.store = store;
    this.now = now;
    for (const { password, ...account } of accounts) {
      const email = account.email.toLowerCase();
      const salt = randomBytes(16);
      // Derived from the e-mail, so it is the same after a restart and tokens in the store still
      // find their user.
      const user_id = `u-${digest(email).slice(0, 12)}`;
      this.users.set(email, { user: { ...account, user_id }, salt, hash: hashPassword(password, salt, 32) });
    }
  }

  async signIn(email: string, password: string): Promise<string> {
    const name = email.trim().toLowerCase();
    // Comes before the hashing, so a locked name costs no scrypt run.
    this.refuseWhileLocked(name);
    const known = this.users.get(name);
    // An unknown e-mail costs the same work, so that the time taken tells nothing.
    const given = await hashPassword(password, known?.salt ?? Buffer.alloc(16), 32);
    if (!known || !timingSafeEqual(given, await known.hash)) {
      // Names without an account are counted too, so they lock just like real ones.
      this.countFailure(name);
      throw new Refusal(401);
    }
    this.failures.delete(name);

    const token = randomBytes(32).toString('base64url');
    const until_ms = this.now() + TOKEN_DAYS * 86_400_000;
    await this.store.change((state) => {
      // Each sign-in sweeps out expired tokens, which otherwise stay in the store unless signed
      // out.
      for (const [old, { until_ms: until }] of Object.entries(state.tokens)) {
        if (until < this.now()) delete state.tokens[old];
      }
      state.tokens[digest(token)] = { user_id: known.user.user_id, until_ms };
    });
    return token;
  }

  /**
   * A token still holds at the very millisecond of `until_ms`. It gives null if its account is no
   * longer on the list.
   */
  userOf(token: string): User | null {
    const held = this.store.kept.tokens[digest(token)];
    if (!held || held.until_ms < this.now()) return null;
    return [...this.users.values()].find(({ user }) => user.user_id === held.user_id)?.user ?? null;
  }

  async signOut(token: string): Promise<void> {
    await this.store.change((state) => {
      delete state.tokens[digest(token)];
    });
  }

  private refuseWhileLocked(email: string): void {
    // Rounded up, so 200 ms left is reported as 1 s. A name without failures comes out negative
    // and passes.
    const wait = Math.ceil(((this.failures.get(email)?.lockedUntil ?? 0) - this.now()) / 1000);
    if (wait > 0) throw new Refusal(429, 'Too many tries.', { retry_after: wait });
  }

  private countFailure(email: string): void {
    const count = (this.failures.get(email)?.count ?? 0) + 1;
    // Locks at the 5th, 10th and 15th failure and so on, because the count outlasts the lock.
    const lockedUntil = count % TRIES === 0 ? this.now() + LOCK_S * 1000 : 0;
    // A Map keeps the order of insertion, and setting an existing key doesn't move it. Deleting
    // first puts the name last, so the first key is the one whose latest failure is oldest.
    this.failures.delete(email);
    this.failures.set(email, { count, lockedUntil });
    if (this.failures.size > MOST_WATCHED) this.failures.delete(this.failures.keys().next().value!);
  }
}

/**
 * A missing file or broken JSON throws here; the entries themselves are not checked.
 */
export function accountsFromSettings(): Account[] {
  const file = process.env.ACCOUNTS;
  return file ? JSON.parse(readFileSync(file, 'utf8')) : sampleAccounts;
}

function digest(text: string): string {
  return createHash('sha256').update(text).digest('hex');
}
