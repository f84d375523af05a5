/*
 * Builds the sign-in form and carries each way in through to a signed-in user or a sentence that
 * says why not. All three ways end in `try`, which lets one attempt run at a time, sends it with
 * `sendSignIn` and reports in the one message line. A token that comes back goes to the shared
 * SignIn, which stores it and finds out whose it is. The constructor sets the texts through
 * `relang`, which can be called again for another language; `mount` has to wait until the element
 * is on the page.
 */
import { make, textAround } from '#base/elements';
import { isNotDone } from '#session/write';
import { t } from '#texts/lang';
import { coachPageLink, mountGoogle } from './google';
import { coachPageUrl } from './links';
import { type SignInAnswer, sendSignIn } from './sendsignin';
import { ServiceError } from './service';
import type { SignIn } from './signin';

/**
 * What one way in says for each outcome, so that `try` can serve them all.
 */
interface Words {
  /** Said when the service refuses without a word. */
  refused: string;
  /** Said when it neither refuses nor signs in. */
  failed: string;
  /** Said after any failure but a refusal: the service may have taken the sign-in all the same. */
  mayBeUsed?: string;
}

/** The three ways in: e-mail and password, a coach's access code, Google. */
export class SignInForm {
  readonly element = make('div', { className: 'signin' });
  private readonly email = make('input', { name: 'email', autocomplete: 'username', inputMode: 'email' });
  private readonly password = make('input', {
    name: 'password',
    type: 'password',
    autocomplete: 'current-password',
  });
  private readonly code = make('input', { name: 'code', autocomplete: 'off', autocapitalize: 'characters' });
  private readonly enter = make('button');
  private readonly claim = make('button');
  private readonly or = make('p');
  /**
   * As a status region it is read out by screen readers when its text changes. It stays hidden
   * until the first `say`.
   */
  private readonly message = make('p', { role: 'status', className: 'signin-message', hidden: true });
  private readonly google = make('div', { className: 'signin-google' });
  private isTrying = false;

  constructor(
    private readonly signIn: SignIn,
    /** Id of the session on show; empty for none. */
    private readonly session: string,
  ) {
    // With `required` the browser holds back the submit of an empty field, so the senders below
    // aren't called for one.
    for (const field of [this.email, this.password, this.code]) {
      field.required = true;
      field.spellcheck = false;
    }
    this.email.autocapitalize = 'off';
    // Two separate forms: Enter in the code field sends the code alone, and empty e-mail and
    // password fields don't block it.
    this.element.append(
      form(() => this.sendPassword(), this.email, this.password, this.enter),
      this.or,
      form(() => this.sendCode(), this.code, this.claim),
      this.message,
      this.google,
    );
    this.relang();
  }

  /**
   * Changes texts in place, so what was typed survives. A message already on show keeps its
   * language until the next one.
   */
  relang(): void {
    name(this.email, t('email'));
    name(this.password, t('password'));
    name(this.code, t('or an access code from your coach'), t('e.g. R4HD8PXA'));
    this.enter.textContent = t('Sign in');
    this.claim.textContent = t('Go');
    this.or.textContent = t('or an access code from your coach');
  }

  /** To be called once the form stands on the page. */
  mount(): void {
    // A function, so that the link is built when it is asked for.
    const elsewhere = () => coachPageLink(this.session);
    void mountGoogle(this.google, elsewhere, (credential) => this.sendGoogle(credential));
  }

  focus(): void {
    this.email.focus();
  }

  private sendPassword(): void {
    // Only the address is trimmed; spaces may belong to a password.
    const body = { email: this.email.value.trim(), password: this.password.value };
    void this.try('/v1/auth/login', body, {
      refused: t('wrong email or password'),
      failed: t('sign-in failed'),
    });
  }

  private sendCode(): void {
    void this.try(
      '/v1/auth/claim',
      // As coaches give them out, however they were typed.
      { code: this.code.value.trim().toUpperCase() },
      {
        refused: t('invalid or used code'),
        failed: t('sign-in failed'),
        mayBeUsed: t('If the code no longer works, ask your coach for a new one.'),
      },
    );
  }

  private sendGoogle(credential: string): void {
    const failed = t('Google sign-in failed');
    void this.try('/v1/auth/google', { credential }, { refused: failed, failed });
  }

  /**
   * Failures end as text in the message line, which is why the callers can drop the promise.
   */
  private async try(path: string, body: Record<string, unknown>, words: Words): Promise<void> {
    // Every try counts at the service, so a second press must not send one more.
    if (this.isTrying) return;
    // Set before the first await, so a second press already finds it. The `finally` below frees
    // the form after success and failure alike.
    this.isTrying = true;
    this.say(t('Signing in…'));
    try {
      const answer = await sendSignIn(path, body, (text) => this.say(text));
      // A missing account comes as an ordinary answer with a status, not as an error, and gets a
      // link in place of a plain sentence.
      if (answer.status === 'no_account') this.say(...this.noAccount(answer));
      else await this.takeUp(answer, words.failed);
    } catch (error) {
      // A 401 without a detail has nothing of its own to tell, so the words of this way in replace
      // it. Other errors show their own message.
      const isWordless = error instanceof ServiceError && error.status === 401 && !error.detail;
      this.say(isWordless ? words.refused : (error as Error).message);
      // Has to come after `say`, which replaces everything in the message.
      if (words.mayBeUsed && !isNotDone(error)) this.message.append(make('br'), words.mayBeUsed);
    } finally {
      this.isTrying = false;
    }
  }

  /**
   * Resolves once the user is known. While the connection is down it keeps waiting, and `isTrying`
   * keeps further attempts out. What it throws is shown by `try`.
   */
  private async takeUp(answer: SignInAnswer, failed: string): Promise<void> {
    if (!answer.token) throw new Error(answer.detail || failed);
    await this.signIn.signedIn(answer.token, () => {
      this.say(t('You are signed in, but the connection broke. The page goes on as soon as it is back.'));
      return undefined;
    });
    // The service gave a token, and refused it when asked whose it is.
    if (!this.signIn.user) throw new Error(failed);
  }

  private noAccount({ email }: SignInAnswer) {
    const link = make('a', {
      href: coachPageUrl(this.session),
      target: '_blank',
      rel: 'noopener',
      textContent: t('create one on the coach page ↗'),
    });
    const who = email || t('this Google account');
    // `t` fills in the address only; `textAround` puts the link element at the place named "link".
    return textAround(t('No Ventrello account for {email} yet — {link}', { email: who }), 'link', link);
  }

  private say(...words: (string | Node)[]): void {
    // Strings become text nodes here, so markup in a service's message shows as plain characters.
    this.message.replaceChildren(...words);
    this.message.hidden = false;
  }
}

/**
 * Listening for submit covers the Enter key as well as the button. Without `preventDefault` the
 * browser would load a new page and the attempt would be lost.
 */
function form(send: () => void, ...content: Node[]): HTMLElement {
  const element = make('form', {}, ...content);
  element.addEventListener('submit', (event) => {
    event.preventDefault();
    send();
  });
  return element;
}

/**
 * The fields have no label elements and a placeholder vanishes on typing, so the label carries the
 * name. The two differ only for the code field, which shows an example.
 */
function name(field: HTMLInputElement, text: string, placeholder = text): void {
  field.ariaLabel = text;
  field.placeholder = placeholder;
}
