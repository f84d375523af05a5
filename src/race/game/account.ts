import { SignIn } from '#account/signin';
import { isRefusal, tryAgain } from '#base/tryagain';
import { t } from '#texts/strings';
import { forgetCommon, Keeper } from './account/keeper';
import { drawLine } from './account/line';
import { askRelay, deleteGame } from './account/relay';
import type { Way } from './account/ways';
import type { Component } from './component';
import type { Game } from './game';
import { loadPrefs } from './prefs';
import { lateHello, type RelayHello, relayHello, relayOffline } from './relayline/hello';
import { setTicket } from './relayline/ticket';
import type { SurveyState } from './survey/rules';

declare module './game' {
  interface Game {
    /** None where the game is played without accounts. */
    account?: Account;
  }
}

const TOAST_MS = 2600;

/** The player's account, which nobody needs to play: the site's sign-in, and a game that the relay keeps for it. */
export class Account {
  /** The relay keeps accounts. */
  on = false;
  /** Whatever the relay calls the player, such as "sailor". */
  role = '';
  /** Resolves once it is known who is signed in; never fails. */
  readonly ready: Promise<boolean>;
  readonly signIn = new SignIn();
  private readonly hooks: (() => void)[] = [];
  private keeper: Keeper | null = null;
  private checking: Promise<void> | null = null;
  /** The player's choices before this visit, or at the last sign-in or out: what differs from them was chosen since. */
  private before = loadPrefs(new URLSearchParams()).prefs;
  private line: HTMLElement | null = null;
  /** The relay has not said yet whether it knows the player. */
  private isUnheard = false;

  constructor(private readonly game: Game) {
    this.signIn.onChange(() => {
      this.before = structuredClone(game.prefs);
      if (this.on) void this.check();
    });
    this.ready = this.start();
  }

  /** The relay knows the player. */
  get signed(): boolean {
    return this.keeper !== null;
  }

  /** What signed requests carry; empty when signed out. */
  get token(): string {
    return this.signIn.token();
  }

  /** The survey's counters as the account knows them. */
  get survey(): SurveyState | undefined {
    return this.keeper?.survey;
  }

  /** Keeps the survey's counters with the player's saved game. */
  setSurvey(state: SurveyState): void {
    if (!this.keeper) return;
    this.keeper.survey = state;
    this.keeper.changed();
  }

  /** Something worth saving may have changed. */
  changed(): void {
    this.keeper?.changed();
  }

  /** A sheet was opened: the account's settings can be taken over now, as they can't under way. */
  ashore(): void {
    this.keeper?.ashore();
  }

  /** Calls whenever somebody signs in or out. */
  onChange(hook: () => void): void {
    this.hooks.push(hook);
  }

  /** Adds the line that says who plays to the menu. */
  menuEntry(card: HTMLElement): void {
    this.line = document.createElement('div');
    card.append(this.line);
    if (this.on) drawLine(this.line, this);
  }

  /** Opens the sign-in sheet. */
  open(): void {
    if (!this.on) return;
    this.count('opened');
    import('./account/sheet').then(
      ({ openSheet }) => openSheet({ signedIn: this.signedIn, failed: (way) => this.count('failed', way) }),
      () => this.say('acctFailed'),
    );
  }

  async signOut(): Promise<void> {
    const saved = this.keeper?.finish();
    this.keeper = null;
    const signedOut = this.signIn.signOut(saved);
    this.take(null);
    this.count('signout');
    this.say('acctSignedOut');
    await signedOut;
    forgetCommon();
  }

  /** Has the relay forget the player's game, and signs out: this device would only send it again. */
  async deleteData(): Promise<void> {
    const { keeper, token } = this;
    // No save may follow the deletion: it would bring all back.
    this.keeper = null;
    await keeper?.rest();
    try {
      await deleteGame(token);
    } catch {
      this.keeper = keeper;
      keeper?.changed();
      this.say('sgFailed');
      return;
    }
    const signedOut = this.signOut();
    this.count('deleted');
    this.say('acctDeleted');
    await signedOut;
  }

  private async start(): Promise<boolean> {
    await this.greet(await relayHello());
    // The menu does not wait for a network that is down: the account comes when it is back.
    if (relayOffline()) void lateHello().then((hello) => this.greet(hello));
    return this.on;
  }

  private async greet({ on, stats }: RelayHello): Promise<void> {
    this.on = on && stats;
    if (this.on) await this.check();
    this.draw();
  }

  /** Takes up a new sign-in; fails when the browser keeps none. */
  private readonly signedIn = async (token: string, way: Way): Promise<void> => {
    await this.signIn.signedIn(token).catch(() => {
      throw new Error(t('acctFailed'));
    });
    await tryAgain(async () => {
      await this.check();
      if (this.isUnheard) throw new Error('The relay has not answered.');
    });
    this.count(this.signed ? 'completed' : 'failed', way);
    this.say(this.signed ? 'acctWelcome' : 'acctFailed');
  };

  /** Finds out who is signed in; once for all who ask meanwhile. */
  private check(): Promise<void> {
    this.checking ??= this.ask().finally(() => {
      this.checking = null;
    });
    return this.checking;
  }

  private async ask(): Promise<void> {
    let token: string;
    let player: Record<string, unknown> | null;
    do {
      token = this.token;
      const isKnown = (await this.signIn.whoami()) !== null;
      this.isUnheard = false;
      player = isKnown ? await askRelay('GET', 'me', token).catch((error) => this.noteFailure(error)) : null;
      // Somebody signed in or out meanwhile, perhaps in another tab.
    } while (token !== this.token);
    if (!token) forgetCommon();
    this.take(player?.signed === true ? player : null);
  }

  private noteFailure(error: unknown): null {
    this.isUnheard = !isRefusal(error);
    return null;
  }

  private take(player: Record<string, unknown> | null): void {
    const { token } = this;
    this.role = String(player?.role ?? '');
    setTicket(player?.ticket);
    if (!player || this.keeper?.token !== token) {
      void this.keeper?.finish();
      this.keeper = player && this.keep(token);
    }
    this.draw();
  }

  private keep(token: string): Keeper {
    const keeper = new Keeper(this.game, {
      token,
      user: this.signIn.user!.user_id,
      before: this.before,
      onRefused: () => {
        if (this.keeper !== keeper) return;
        this.keeper = null;
        this.take(null);
      },
    });
    return keeper;
  }

  private draw(): void {
    for (const hook of this.hooks) {
      try {
        hook();
      } catch (error) {
        console.warn('account', error);
      }
    }
    if (this.line?.isConnected && this.on) drawLine(this.line, this);
  }

  private count(a: string, how: Way | 'none' = 'none'): void {
    this.game.vstats?.ev('signin', { a, how });
  }

  private say(key: string): void {
    this.game.toast(t(key), TOAST_MS);
  }
}

/** Made with the game itself: who is signed in should be known when the menu opens. */
export function makeAccount(game: Game): Component {
  const account = new Account(game);
  game.account = account;
  return {
    prefsSaved: () => account.changed(),
    // The save is sent some seconds later: by then the race's ghost is stored, too.
    raceEvent({ kind, mine }) {
      if (kind === 'finished' && mine) account.changed();
      return false;
    },
    sheetShown: () => account.ashore(),
  };
}
