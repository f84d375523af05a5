import { nameOf } from '#account/block';
import type { SignedInUser } from '#account/signin';
import { byId } from '#base/elements';
import { t } from '#texts/lang';

/** The top bar's way to the account: a person's initial, or a stranger's "Sign in". */
export function showAccountButton(user: SignedInUser | null): void {
  const button = byId('acct');
  const name = user ? (nameOf(user) || '?').trim() : '';
  const initial = button.querySelector<HTMLElement>('.ain')!;
  initial.textContent = (Array.from(name)[0] ?? '').toUpperCase();
  initial.hidden = !user;
  button.classList.toggle('in', user !== null);
  button.title = user ? t('Signed in as {name} — account', { name }) : t('Sign in');
  button.ariaLabel = button.title;
  button.hidden = false;
}
