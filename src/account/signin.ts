import { readStored, removeStored, writeStored } from '#base/storage';
import { t } from '#texts/lang';
import { ask } from './service';

export interface SignedInUser {
  user_id: string;
  /** "coach", "admin", or another one such as a sailor's. */
  role: string;
  club_code?: string | null;
  display_name?: string | null;
  email?: string | null;
}

const TOKEN_KEY = 'brisvane.utok';
/** How this browser shows videos goes with the one who chose it. */
const FORGOTTEN_WITH_IT = [
  've3d.vplayer',
  've3d.vsplit',
  've3d.vsplit.wide',
  've3d.vsplit.narrow',
  've3d.vmode',
];

type Listener = (user: SignedInUser | null) => void;

/** Who is signed in on this site: one for a page, shared by all that show or need it. */
export class SignIn {
  /** Undefined until the service has been asked; null for a stranger. */
  user: SignedInUser | null | undefined;
  private asking: Promise<SignedInUser | null> | null = null;
  private readonly listeners = new Set<Listener>();

  constructor(
    /** On a share link and in the app nobody signs in, and no sign-in is used. */
    readonly readOnly = false,
  ) {}

  /** Empty when signed out. */
  token(): string {
    return this.readOnly ? '' : (readStored(TOKEN_KEY) ?? '');
  }

  /** Asks the service once. A token that it refuses, or no answer, counts as signed out. */
  whoami(): Promise<SignedInUser | null> {
    if (this.user !== undefined) return Promise.resolve(this.user);
    this.asking ??= this.read();
    return this.asking;
  }

  /** Takes a new sign-in up; fails with a sentence when the browser keeps none. */
  async signedIn(token: string): Promise<void> {
    if (!writeStored(TOKEN_KEY, token)) {
      throw new Error(t('this browser does not keep a sign-in (private mode?)'));
    }
    this.forget();
    this.tell(await this.whoami());
  }

  async signOut(): Promise<void> {
    const token = this.token();
    for (const key of [TOKEN_KEY, ...FORGOTTEN_WITH_IT]) removeStored(key);
    this.forget();
    this.user = null;
    this.tell(null);
    // This page is signed out, whatever becomes of the token.
    await ask('/v1/auth/logout', { method: 'POST', token }).catch(() => null);
  }

  /** Hears of every sign-in and sign-out on this page; the answer ends it. */
  onChange(listener: Listener): () => void {
    this.listeners.add(listener);
    return () => this.listeners.delete(listener);
  }

  private async read(): Promise<SignedInUser | null> {
    let token: string;
    let user: SignedInUser | null;
    do {
      token = this.token();
      user = token ? await ask<SignedInUser | null>('/v1/auth/whoami', { token }).catch(() => null) : null;
      // Somebody signed in or out meanwhile, here or in another tab: that one counts.
    } while (token !== this.token());
    this.asking = null;
    this.user = user?.user_id ? user : null;
    return this.user;
  }

  private forget(): void {
    this.user = undefined;
    this.asking = null;
  }

  private tell(user: SignedInUser | null): void {
    for (const listener of this.listeners) listener(user);
  }
}
