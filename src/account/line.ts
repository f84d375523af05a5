import { make, textAround } from '#base/elements';
import { t } from '#texts/lang';
import { AccountBlock, nameOf } from './block';
import type { SignedInUser, SignIn } from './signin';

/** Heads a list of sessions: whose list it is, with the way to a longer one. */
export class AccountLine extends AccountBlock {
  private publicCount: number | null = null;

  constructor(
    element: HTMLElement,
    signIn: SignIn,
    session: string,
    /** What the viewer's boat is called now; null without one. */
    private readonly boatName: () => string | null,
  ) {
    super(element, signIn, session);
  }

  /** How many sessions the service lists for strangers. */
  setPublicCount(count: number): void {
    this.publicCount = count;
    this.draw();
  }

  /** Shows the sign-in form, now or when the sheet opens. */
  unfold(): void {
    this.isUnfolded = true;
    this.draw();
    this.focusForm();
  }

  protected say(user: SignedInUser | null): (string | Node)[] {
    if (this.signIn.readOnly) return [this.sayReadOnly()];
    if (!user) return this.sayStranger();
    // After signing out, the form is folded away again.
    this.isUnfolded = false;
    return [sayWhose(user), ' · ', link(t('Sign out'), () => void this.signIn.signOut())];
  }

  private sayReadOnly(): string {
    const name = this.boatName();
    return name
      ? t('Sessions opened on this phone, and {name}’s sails.', { name })
      : t('Sessions opened on this phone, and this boat’s sails.');
  }

  private sayStranger(): (string | Node)[] {
    const n = this.publicCount;
    const text =
      n === null
        ? t('{signin} to see all sessions — signed out the server lists only the public ones.')
        : t('{signin} to see all sessions — signed out the server lists only the {n} public ones.', { n });
    const way = link(t('Sign in'), () => {
      if (!this.isUnfolded) return this.unfold();
      this.isUnfolded = false;
      this.draw();
    });
    way.ariaExpanded = String(this.isUnfolded);
    return textAround(text, 'signin', way);
  }
}

function sayWhose(user: SignedInUser): string {
  const name = nameOf(user) || t('you');
  return user.role === 'coach' || user.role === 'admin'
    ? t('Signed in as {name} — your clubs’ sessions', { name })
    : t('Signed in as {name} — the sessions shared with you', { name });
}

function link(text: string, press: () => void): HTMLElement {
  return make('button', { type: 'button', className: 'link', textContent: text, onclick: press });
}
