import './account.css';

import { make } from '#base/elements';
import type { SignedInUser, SignIn } from './signin';
import { SignInForm } from './signinform';

/** Who is signed in, and the ways in and out, drawn into an element of a sheet. Its owner calls `open` and `close` with
 *  that sheet, and `relang` when the page's language changes. Of sign-ins it hears by itself, wherever on the page they
 *  are made; nothing is drawn while it is closed. `AccountMenu` is a sheet of its own, `AccountLine` heads a list. */
export abstract class AccountBlock {
  /** Whoever is signed out sees the sign-in form, not only the words above it. */
  protected isUnfolded = false;
  private readonly words = make('div');
  private form: SignInForm | null = null;
  private isOpen = false;

  constructor(
    private readonly element: HTMLElement,
    protected readonly signIn: SignIn,
    /** Id of the session on show; empty for none. */
    protected readonly session: string,
  ) {
    element.classList.add('account');
    element.tabIndex = -1;
    element.append(this.words);
    signIn.onChange(() => this.draw());
  }

  open(): void {
    this.isOpen = true;
    this.draw();
    const isNew = this.signIn.user === undefined;
    void this.signIn.whoami().then(() => isNew && this.draw());
  }

  /** What was typed is gone with it. */
  close(): void {
    this.isOpen = false;
    this.dropForm();
  }

  relang(): void {
    this.form?.relang();
    this.draw();
  }

  /** What the block says to this viewer, beside the form; null is a stranger. */
  protected abstract say(user: SignedInUser | null): (string | Node)[];

  protected draw(): void {
    if (!this.isOpen) return;
    const { user, readOnly } = this.signIn;
    const hadFocus = this.element.contains(document.activeElement);
    this.words.replaceChildren(...(user === undefined && !readOnly ? ['…'] : this.say(user ?? null)));
    if (user !== null || readOnly || !this.isUnfolded) this.dropForm();
    else if (!this.form) this.showForm();
    // The pressed button may be gone: the keyboard's focus then stays in this block.
    if (hadFocus && !this.element.contains(document.activeElement)) this.element.focus();
  }

  protected focusForm(): void {
    this.form?.focus();
  }

  private showForm(): void {
    this.form = new SignInForm(this.signIn, this.session);
    this.element.append(this.form.element);
    this.form.mount();
  }

  private dropForm(): void {
    this.form?.element.remove();
    this.form = null;
  }
}

export function nameOf({ display_name, email }: SignedInUser): string {
  return display_name || email || '';
}
