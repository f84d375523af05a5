import { randomBytes, scrypt, timingSafeEqual } from 'node:crypto';
import { readFileSync } from 'node:fs';
import { promisify } from 'node:util';
import type { State } from '../state';
import type { Store } from '../store';
import { Challenges } from './challenge';
import { Guard } from './guard';
import { digest, isSealed, seal } from './seal';

export interface Account {
  email: string;
  password: string;
  role: 'coach' | 'admin' | 'sailor';
  club_code: string;
  display_name: string;
  /** Signs in once, in place of e-mail and password. */
  access_code?: string;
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
    access_code: 'FIRSTLEG',
  },
  {
    email: 'admin@ventrello.example',
    password: 'all-hands',
    role: 'admin',
    club_code: 'BRISVANE',
    display_name: 'Sample Admin',
  },
];

export type User = Omit<Account, 'password' | 'access_code'> & { user_id: string };

interface SignIn {
  token: string;
  /** What this device shows at its next sign-in. */
  device_mark: string;
}

/** What a page sends beside its e-mail or code: marks of this device's earlier sign-ins, and a solved challenge. */
export interface Proof {
  device_marks: string[];
  pow: string;
}

const TOKEN_DAYS = 30;

const hashPassword = promisify(scrypt) as (password: string, salt: Buffer, length: number) => Promise<Buffer>;

interface Known {
  user: User;
  salt: Buffer;
  hash: Promise<Buffer>;
  code: string | undefined;
}

/** Signs people in. Only salted hashes of passwords and hashes of tokens are ever kept. */
export class Accounts {
  private readonly known = new Map<string, Known>();
  private readonly guard: Guard;

  constructor(
    private readonly store: Store<State>,
    private readonly now: () => number,
    accounts: Account[],
  ) {
    this.guard = new Guard(new Challenges(() => store.kept.secret, now), now);
    for (const { password, access_code, ...account } of accounts) {
      const salt = randomBytes(16);
      const user = { ...account, user_id: userIdOf(account.email) };
      const hash = hashPassword(password, salt, 32);
      this.known.set(account.email.toLowerCase(), { user, salt, hash, code: access_code });
    }
  }

  /** What the people here are called. */
  get names(): string[] {
    return [...this.known.values()].map(({ user }) => user.display_name).filter(Boolean);
  }

  signIn(email: string, password: string, { device_marks, pow }: Proof): Promise<SignIn> {
    const name = email.trim().toLowerCase();
    const known = this.known.get(name);
    // A device that was signed in before has a tally of its own: strangers' guesses never lock it out.
    const mark = device_marks.find((one) => this.isMarkOf(one, name)) ?? '';
    return this.guard.attempt(`${name} ${mark}`, pow, async () => {
      // An unknown e-mail costs the same work, so that the time taken tells nothing.
      const given = await hashPassword(password, known?.salt ?? Buffer.alloc(16), 32);
      return known && timingSafeEqual(given, await known.hash) ? this.admit(known.user) : null;
    });
  }

  /** Wrong codes can't be counted by account, as a code names none: all tries share one count. */
  claim(code: string, { pow }: Proof): Promise<SignIn> {
    return this.guard.attempt('an access code', pow, async () => {
      const known = [...this.known.values()].find((one) => one.code && digest(one.code) === digest(code));
      if (!known) return null;
      const isFirst = await this.store.change(({ used_codes }) => {
        if (used_codes.includes(digest(code))) return false;
        used_codes.push(digest(code));
        return true;
      });
      return isFirst ? this.admit(known.user) : null;
    });
  }

  userOf(token: string): User | null {
    const held = this.store.kept.tokens[digest(token)];
    return held && held.until_ms >= this.now() ? this.user(held.user_id) : null;
  }

  user(id: string): User | null {
    return [...this.known.values()].find(({ user }) => user.user_id === id)?.user ?? null;
  }

  async signOut(token: string): Promise<void> {
    await this.store.change((state) => {
      delete state.tokens[digest(token)];
    });
  }

  private async admit({ user_id, email }: User): Promise<SignIn> {
    const token = randomBytes(32).toString('base64url');
    const until_ms = this.now() + TOKEN_DAYS * 86_400_000;
    await this.store.change((state) => {
      for (const [old, { until_ms: until }] of Object.entries(state.tokens)) {
        if (until < this.now()) delete state.tokens[old];
      }
      state.tokens[digest(token)] = { user_id, until_ms };
    });
    const made = Math.floor(this.now() / 1000);
    return { token, device_mark: seal(`d1.${markNameOf(email)}.${made}`, this.store.kept.secret) };
  }

  private isMarkOf(mark: string, email: string): boolean {
    return mark.startsWith(`d1.${markNameOf(email)}.`) && isSealed(mark, this.store.kept.secret);
  }
}

export function userIdOf(email: string): string {
  return `u-${digest(email.toLowerCase()).slice(0, 12)}`;
}

function markNameOf(email: string): string {
  return digest(email.toLowerCase()).slice(0, 20);
}

export function accountsFromSettings(): Account[] {
  const file = process.env.ACCOUNTS;
  if (!file) return sampleAccounts;
  try {
    return JSON.parse(readFileSync(file, 'utf8'));
  } catch (error) {
    throw new Error(`ACCOUNTS names a file that cannot be read: ${file} (${(error as Error).message}).`);
  }
}
