/*
 * Joins the page's actions to the keyboard and to a bar of buttons. Both go through `act`, so a
 * key and a click run the same code and bring up the bar. The bar shows by the class `used` on the
 * place, which a timer takes away again.
 */
import './controls.css';
import { make, setText } from '#base/elements';
import { t } from '#texts/lang';
import type { Action } from './actions';

const SHOWN_MS = 3500;
const HELP_KEYS = ['?', 'k'];
const KEY_NAMES: Readonly<Record<string, string>> = {
  arrowleft: '←',
  arrowright: '→',
  arrowup: '↑',
  arrowdown: '↓',
  pageup: 'PgUp',
  pagedown: 'PgDn',
  home: 'Home',
};

/** Keys for whoever has a keyboard, a bar for whoever has a pointer, and the list of keys. */
export function mountControls(place: HTMLElement, actions: readonly Action[]): void {
  const help = make('dl', { id: 'tv-help', hidden: true });
  // Actions without a sign get no button and can be reached by key only.
  const buttons = actions.flatMap((action) => (action.sign ? [{ action, button: buttonFor(action) }] : []));
  const keys = make('button', { type: 'button', textContent: t('Keys'), onclick: () => toggleHelp() });
  const bar = make('div', { id: 'tv-bar' }, ...buttons.map(({ button }) => button), keys);
  place.append(help, bar);
  let hide: ReturnType<typeof setTimeout> | undefined;

  function buttonFor(action: Action): HTMLButtonElement {
    const run = () => act(action, '');
    return make('button', { type: 'button', title: action.does, onclick: run });
  }

  function toggleHelp(): void {
    // The list is made anew on every toggle, because which actions are on can change meanwhile.
    help.replaceChildren(...actions.filter(isOn).flatMap(helpLine));
    help.hidden = !help.hidden;
  }

  function act(action: Action, key: string): void {
    action.run(key);
    show();
  }

  /** The bar is there while somebody uses the page; a TV by itself shows none. */
  function show(): void {
    for (const { action, button } of buttons) {
      button.hidden = !isOn(action);
      // The sign is asked for each time, as it may change with the state; `buttons` holds only
      // actions that have one.
      setText(button, action.sign!());
    }
    place.classList.add('used');
    // Each sign of use starts the 3500 ms afresh; without this an earlier timer would hide the bar
    // too soon.
    clearTimeout(hide);
    hide = setTimeout(() => place.classList.remove('used'), SHOWN_MS);
  }

  document.addEventListener('pointermove', show);
  document.addEventListener('pointerdown', show);
  document.addEventListener('keydown', (event) => {
    if (event.ctrlKey || event.metaKey || event.altKey) return;
    const key = event.key.toLowerCase();
    // Keys are compared in lower case, so an action has to list them that way. The first one that
    // is on wins, and it goes before the help keys.
    const action = actions.find((one) => one.keys.includes(key) && isOn(one));
    if (action) act(action, key);
    else if (HELP_KEYS.includes(key)) toggleHelp();
    else if (key === 'escape') help.hidden = true;
    else return;
    // A focused button would take the space bar for a click as well.
    event.preventDefault();
  });
}

function isOn(action: Action): boolean {
  // An action without `isOn` is on at all times.
  return action.isOn?.() ?? true;
}

function helpLine({ keys, does }: Action): HTMLElement[] {
  // Three keys or more are shortened to the first and last as they are written: 1, 2, 3 reads "1 …
  // 3".
  const names = keys.length > 2 ? `${keys[0]} … ${keys.at(-1)}` : keys.map(keyName).join(' ');
  return [make('dt', { textContent: names }), make('dd', { textContent: does })];
}

function keyName(key: string): string {
  return key === ' ' ? t('Space') : (KEY_NAMES[key] ?? key.toUpperCase());
}
