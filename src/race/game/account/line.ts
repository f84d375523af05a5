/*
 * Fills the account row with the controls that suit the present sign-in state. It does not watch
 * `account`, so a change of `signed` shows only after another call of `drawLine`.
 */
import './line.css';

import { make } from '#base/elements';
import { t } from '#texts/strings';
import type { Account } from '../account';
import { chipBtn } from '../chrome/chips';

const SURE_MS = 5000;

/** Says who plays, with the ways in and out. */
export function drawLine(line: HTMLElement, account: Account): void {
  line.className = 'row2 acct-row';
  if (account.signed) {
    line.replaceChildren(
      make('b', { textContent: `✓ ${t('acctSignedIn')}` }),
      chipBtn(t('acctSignOut'), false, () => void account.signOut()),
      deleteBtn(account),
    );
  } else {
    line.replaceChildren(
      chipBtn(t('acctSignIn'), false, () => account.open()),
      make('small', { textContent: t('acctWhy') }),
    );
  }
}

/** Acts on the second tap, if that comes soon. */
function deleteBtn(account: Account): HTMLElement {
  let disarming: ReturnType<typeof setTimeout> | undefined;
  const show = (isArmed: boolean) => {
    button.classList.toggle('on', isArmed);
    button.textContent = t(isArmed ? 'acctDeleteSure' : 'acctDelete');
  };
  const button = chipBtn('', false, () => {
    // The pending timer doubles as the armed state. A second tap within 5000 ms finds it set and
    // deletes; each tap clears it first, so a third has to arm the button anew.
    const isSure = disarming !== undefined;
    clearTimeout(disarming);
    disarming = undefined;
    show(!isSure);
    if (isSure) void account.deleteData();
    else {
      disarming = setTimeout(() => {
        disarming = undefined;
        show(false);
      }, SURE_MS);
    }
  });
  show(false);
  return button;
}
