/*
 * Opens the sign-in dialog and carries an attempt from it to a token. Both forms and the Google
 * button end in `send`, which has `sendWay` fetch the token and hands it to the caller's
 * `signedIn`. The sheet closes once both have succeeded. If either fails, the shared message shows
 * why, `failed` is told, and the sheet stays open for another try.
 */
import './account.css';

import { mountGoogle } from '#account/google';
import { make, setText } from '#base/elements';
import { openDialog } from '#race/cockpit/dialog';
import { t } from '#texts/strings';
import { chipBtn, closeBtn } from '../chrome/chips';
import { sendWay, type Way } from './ways';

interface SigningIn {
  /** Takes a sign-in up; fails when that is impossible. */
  signedIn(token: string, way: Way): Promise<void>;
  failed(way: Way): void;
}

/** The three ways in: e-mail and password, a coach's code, Google. */
export function openSheet({ signedIn, failed }: SigningIn): void {
  const message = make('p', { className: 'acct-message', role: 'status' });
  const google = make('div', { className: 'acct-google' });
  // The message stands near the card's end and may be out of view; 'nearest' scrolls no further
  // than needed.
  const say = (text: string) => {
    setText(message, text);
    message.scrollIntoView({ block: 'nearest' });
  };
  let isTrying = false;

  const send = async (way: Way, body: object) => {
    // Every try counts at the service, so a second press must not send one more.
    if (isTrying) return;
    // Set before the first await, so two quick presses cannot both get past the check, and held
    // until `signedIn` has settled too.
    isTrying = true;
    say(t('acctSigning'));
    try {
      await signedIn(await sendWay(way, body, say), way);
      close();
    } catch (error) {
      // The error's text is shown as it is, so `signedIn` has to reject with a sentence fit for
      // the player, as `sendWay` does.
      say((error as Error).message);
      failed(way);
    } finally {
      isTrying = false;
    }
  };

  const close = openDialog({
    id: 'acctSheet',
    label: t('acctTitle'),
    fill(card, closeCard) {
      card.id = 'acctCard';
      card.append(
        closeBtn(closeCard),
        make('h2', { textContent: t('acctTitle') }),
        make('p', { textContent: t('acctIntro') }),
        passwordForm(say, (body) => send('password', body)),
        make('p', { textContent: t('acctOrCode') }),
        codeForm(say, (body) => send('code', body)),
        make('p', { textContent: t('acctOrGoogle') }),
        google,
        message,
        make('p', { className: 'acct-small', textContent: t('acctPrivacy') }),
      );
    },
  });
  const elsewhere = () => make('p', { className: 'acct-small', textContent: t('acctGoogleNo') });
  // Not awaited, so the two forms don't wait for Google.
  void mountGoogle(google, elsewhere, (credential) => void send('google', { credential }));
}

type Say = (text: string) => void;
type Send = (body: object) => void;

function passwordForm(say: Say, send: Send): HTMLElement {
  const email = field('acctEmail', { autocomplete: 'username', inputMode: 'email', autocapitalize: 'off' });
  const password = field('acctPassword', { autocomplete: 'current-password', type: 'password' });
  const enter = make('button', { className: 'on', textContent: t('acctSignIn') });
  return form([email, password, enter], () => {
    // The address is trimmed but the password is not, since spaces may belong to it.
    const body = { email: email.value.trim(), password: password.value };
    if (body.email && body.password) send(body);
    else say(t('acctNeedBoth'));
  });
}

function codeForm(say: Say, send: Send): HTMLElement {
  const code = field('acctCodeHint', {
    className: 'field acct-code',
    autocomplete: 'off',
    autocapitalize: 'characters',
  });
  code.ariaLabel = t('acctOrCode');
  const claim = chipBtn(t('acctUseCode'), false, () => {});
  // The chip's own click does nothing; as a submit button it takes the same path as the Enter key.
  claim.type = 'submit';
  return form([code, claim], () => {
    // ' ab12 ' is sent as 'AB12'. The `autocapitalize` hint affects only some keyboards, so the
    // code is raised here as well.
    const body = { code: code.value.trim().toUpperCase() };
    if (body.code) send(body);
    else say(t('acctNeedCode'));
  });
}

/**
 * `more` is spread last, so a caller can replace a default, as the code field does with
 * `className`.
 */
function field(key: string, more: Partial<HTMLInputElement>): HTMLInputElement {
  return make('input', {
    className: 'field',
    placeholder: t(key),
    ariaLabel: t(key),
    spellcheck: false,
    ...more,
  });
}

function form(content: HTMLElement[], send: () => void): HTMLElement {
  const element = make('form', {}, ...content);
  element.addEventListener('submit', (event) => {
    // Otherwise the browser would submit the form itself and load the page anew.
    event.preventDefault();
    send();
  });
  return element;
}
