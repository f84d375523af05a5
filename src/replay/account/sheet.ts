/*
 * Joins the account menu, a language row and the top bar's button into one panel. The sign-in
 * state drives the button, while opening and closing the panel drives the menu.
 */
import './button.css';

import { AccountMenu, type AccountMenuOptions } from '#account/menu';
import type { SignIn } from '#account/signin';
import { byId } from '#base/elements';
import { t } from '#texts/lang';
import { LanguageRow } from '../chrome/languagerow';
import { Panel } from '../chrome/panel';
import { showAccountButton } from './button';

/** The account's sheet and its button in the top bar, on pages with and without a session. */
export class AccountSheet {
  readonly panel: Panel;
  private readonly menu: AccountMenu;
  private readonly language = new LanguageRow('acct-lang-sel');

  constructor(
    private readonly signIn: SignIn,
    options?: AccountMenuOptions,
  ) {
    this.panel = new Panel({
      id: 'acctsheet',
      title: () => t('Account'),
      button: byId('acct'),
      side: 'right',
      // The menu is made after the panel, whose body it needs, so these callbacks look it up only
      // when they run.
      onOpen: () => this.menu.open(),
      onClose: () => this.menu.close(),
    });
    this.menu = new AccountMenu(this.panel.body, signIn, options);
    this.panel.element.append(this.language.element);
    signIn.onChange(showAccountButton);
    void signIn.whoami().then(showAccountButton);
  }

  relang(): void {
    this.panel.relang();
    this.menu.relang();
    this.language.relang();
    // Undefined means that no answer has come yet; drawing then would unhide the button as "Sign
    // in". Null, a stranger, is drawn.
    if (this.signIn.user !== undefined) showAccountButton(this.signIn.user);
  }
}
