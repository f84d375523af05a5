import { readStored, removeStored, writeStored } from '#base/storage';
import { tryAgain } from '#base/tryagain';
import { type TellDoubt, untilAnswered } from '#session/write';
import { t } from '#texts/lang';
import { type ServerRow, textOf } from './answers';
import { ask, statusOf } from './service';

/** Texts are empty where the service knows none. */
export interface SignedInUser {
  user_id: string;
  /** "coach", "admin", or another one such as a sailor's. */
  role: string;
  club_code: string;
  display_name: string;
  email: string;
}

const TOKEN_KEY = 'brisvane.utok';
/** Settings of the video player, forgotten when their user signs out. */
const FORGOTTEN_WITH_IT = [
  've3d.vplayer',
  've3d.vsplit',
  've3d.vsplit.wide',
  've3d.vsplit.narrow',
  've3d.vmode',
];
/** Another tab signed somebody in or out, the browser brought an old page back, or there is a network again. */
const ASKS_AGAIN = ['storage', 'pageshow', 'online'];

type Listener = (user: SignedInUser | null) => void;

/** Who is signed in on this site: one for a page, shared by all that show or need it. */
export class SignIn {
  /** Undefined until the service has been asked; null for a stranger. */
  user: SignedInUser | null | undefined;
  /** The token that `user` goes with; null where the service has not said whose it is. */
  private known: string | null = null;
  private asking: Promise<SignedInUser | null> | null = null;
  private findingOut: Promise<void> | null = null;
  private readonly listeners = new Set<Listener>();

  constructor(
    /** On a share link and in the app nobody signs in, and no sign-in is used. */
    readonly readOnly = false,
  ) {
    const follow = () => this.user !== undefined && void this.whoami();
    for (const event of ASKS_AGAIN) globalThis.addEventListener?.(event, follow);
  }

  /** Empty when signed out. */
  token(): string {
    return this.readOnly ? '' : (readStored(TOKEN_KEY) ?? '');
  }

  /** Asks the service once for each sign-in. A token that it refuses, or no answer, counts as signed out. */
  whoami(): Promise<SignedInUser | null> {
    if (this.user !== undefined && this.known === this.token()) return Promise.resolve(this.user);
    return this.askAgain();
  }

  /** Asks whether the sign-in still holds. It does unless the service refuses it: no answer changes nothing. */
  askAgain(): Promise<SignedInUser | null> {
    this.asking ??= this.read().finally(() => {
      this.asking = null;
    });
    return this.asking;
  }

  /** Takes a new sign-in up, and resolves when it is known whose it is: `inDoubt` is called when that takes a while.
   *  Fails with a sentence when the browser keeps none. */
  async signedIn(token: string, inDoubt: TellDoubt = () => undefined): Promise<void> {
    if (!writeStored(TOKEN_KEY, token)) {
      throw new Error(t('this browser does not keep a sign-in (private mode?)'));
    }
    // From undefined to a user counts as the page's first look, of which the listeners aren't told.
    this.user ??= null;
    await untilAnswered(async () => {
      await this.whoami();
      await this.findingOut;
    }, inDoubt);
  }

  /** `last`: a request under way that needs the sign-in; the service is told to end it only after that. */
  async signOut(last?: Promise<unknown>): Promise<void> {
    const token = this.token();
    for (const key of [TOKEN_KEY, ...FORGOTTEN_WITH_IT]) removeStored(key);
    this.take(null, '');
    await last;
    // This page is signed out, whatever becomes of the token.
    await ask('/v1/auth/logout', { method: 'POST', token }).catch(() => null);
  }

  /** Hears of every sign-in and sign-out, also in other tabs; the answer ends it. */
  onChange(listener: Listener): () => void {
    this.listeners.add(listener);
    return () => this.listeners.delete(listener);
  }

  private async read(): Promise<SignedInUser | null> {
    let token: string;
    let user: SignedInUser | null | undefined;
    do {
      token = this.token();
      user = token ? await readUser(token) : null;
      // Somebody signed in or out meanwhile, here or in another tab: that one counts.
    } while (token !== this.token());
    if (user !== undefined) this.take(user, token);
    else if (this.known !== token) {
      this.take(null, null);
      this.findingOut ??= this.findOut().finally(() => {
        this.findingOut = null;
      });
    }
    return this.user ?? null;
  }

  /** Without an answer the viewer counts as signed out only for now. */
  private async findOut(): Promise<void> {
    await tryAgain(async () => {
      await this.askAgain();
      if (this.known === null) throw new Error('Nobody has said who is signed in.');
    });
  }

  private take(user: SignedInUser | null, known: string | null): void {
    const before = this.user;
    this.known = known;
    if (before && before.user_id === user?.user_id) return;
    this.user = user;
    if (before === undefined || before === user) return;
    for (const listener of this.listeners) listener(user);
  }
}

/** Null when the service refuses the token; undefined when its answer didn't come or made no sense. */
async function readUser(token: string): Promise<SignedInUser | null | undefined> {
  try {
    const answer = await ask<ServerRow | null>('/v1/auth/whoami', { token });
    if (!answer?.user_id) return undefined;
    return {
      user_id: String(answer.user_id),
      role: textOf(answer.role),
      club_code: textOf(answer.club_code),
      display_name: textOf(answer.display_name).trim(),
      email: textOf(answer.email),
    };
  } catch (error) {
    const isRefused = [401, 403].includes(statusOf(error));
    return isRefused ? null : undefined;
  }
}
