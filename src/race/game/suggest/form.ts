/*
 * Builds the form for suggesting a place and keeps its elements in step with the draft. Taps and
 * typing write to the draft first and then call `update`, which runs the small functions that the
 * parts left in `updates` while they were built. The caller gets the same `update`, for changes to
 * the draft that start elsewhere. Whether the player is signed in is read once, so after signing
 * in the form has to be drawn again.
 */
import './suggest.css';

import { make, setText } from '#base/elements';
import { t } from '#texts/strings';
import type { Account } from '../account';
import { chipBtn } from '../chrome/chips';
import { toggleBtn } from '../chrome/choices';
import { countriesIn } from './countries';
import { WATERS } from './draft';
import type { Suggest } from './suggest';

const LONGEST_NAME = 80;

/** Fills the form, in which a guest can only sign in. Answers how to show the draft's present state: the elements stay,
 *  and the focus with them. */
export function drawForm(form: HTMLElement, suggest: Suggest, account: Account): () => void {
  const { draft } = suggest;
  // Must exist before any part is built, since the parts add to it. The functions below the
  // `return` are hoisted and can be called before it.
  const updates: (() => void)[] = [];
  const update = () => {
    for (const one of updates) one();
  };
  const { signed } = account;
  form.className = signed ? 'sg' : 'sg off';
  const name = make('input', {
    type: 'text',
    className: 'field sg-name',
    maxLength: LONGEST_NAME,
    autocomplete: 'off',
    spellcheck: false,
    placeholder: t('sgPlaceholder'),
    ariaLabel: t('sgTitle'),
    disabled: !signed,
  });
  // Written only when it differs: setting the value while the player types could move the caret.
  updates.push(() => {
    if (name.value !== draft.name) name.value = draft.name;
  });
  form.replaceChildren(make('h3', { className: 'sg-h', textContent: t('sgTitle') }), name);
  if (signed) form.append(waters(), whereabouts(), foot(), note());
  else form.append(signIn());
  // Shows the draft for the first time. Until then the chips are off and the send button has no
  // label.
  update();
  return update;

  function signIn(): HTMLElement {
    const onclick = () => account.open();
    return make('button', { type: 'button', className: 'sg-signin', textContent: t('sgSignIn'), onclick });
  }

  /** A chip that is on while the draft says so. */
  function chip(label: string, isOn: () => boolean, tap: () => void): HTMLElement {
    // The draft has to change before the update, because `isOn` reads it. All chips are updated,
    // so choosing "river" also turns "lake" off.
    const button = toggleBtn(label, false, () => {
      tap();
      update();
    });
    updates.push(() => {
      button.classList.toggle('on', isOn());
      button.ariaPressed = String(isOn());
    });
    return button;
  }

  function waters(): HTMLElement {
    const chips = WATERS.map((type) =>
      chip(
        t(`sgW_${type}`),
        () => draft.type === type,
        () => {
          draft.type = type;
        },
      ),
    );
    return make('div', { className: 'sg-row' }, ...chips);
  }

  function whereabouts(): HTMLElement {
    const country = make('select', { className: 'field sg-cc', ariaLabel: t('sgCountry') });
    country.append(
      new Option(t('sgCountry'), ''),
      ...countriesIn(document.documentElement.lang).map(([code, label]) => new Option(label, code)),
    );
    // Has to follow the options, as a select can't take a value that it has no option for. The
    // country is not among the updates: the select itself holds the choice until the form is drawn
    // again.
    country.value = draft.cc;
    country.addEventListener('change', () => {
      draft.cc = country.value;
      update();
    });
    return make(
      'div',
      { className: 'sg-row' },
      country,
      question('sgSail', 'sail'),
      question('sgClub', 'club'),
    );
  }

  /** Tapped again, an answer is taken back. */
  function question(label: string, field: 'sail' | 'club'): HTMLElement {
    const answer = (key: string, value: boolean) =>
      chip(
        t(key),
        () => draft[field] === value,
        () => {
          // With null, a tap on Yes gives true, and a second one null again. A tap on No while Yes
          // is on goes straight to false.
          draft[field] = draft[field] === value ? null : value;
        },
      );
    const group = make('div', { className: 'sg-yn', role: 'group', ariaLabel: t(label) });
    group.append(make('span', { textContent: t(label) }), answer('sgYes', true), answer('sgNo', false));
    return group;
  }

  function foot(): HTMLElement {
    const send = chipBtn('', true, () => void suggest.send());
    send.classList.add('sg-send');
    const status = make('span', { className: 'sg-msg', role: 'status' });
    updates.push(() => {
      // Off while a suggestion is on its way, so that it isn't sent twice, and while `ready` says
      // no.
      send.disabled = draft.busy || !suggest.ready();
      setText(send, t(draft.busy ? 'sgSending' : 'sgSend'));
      setText(status, draft.msg);
    });
    name.addEventListener('input', () => {
      draft.name = name.value;
      // The old status line spoke of the name as it was before this keystroke.
      draft.msg = '';
      update();
    });
    // Comes when the player leaves the field after an edit, not at every letter as `input` does.
    name.addEventListener('change', () => suggest.check());
    return make('div', { className: 'sg-row' }, send, status);
  }

  function note(): HTMLElement {
    return make('p', { className: 'tag small', textContent: t('sgNote') });
  }
}
