import { make, pictured } from '#base/elements';
import { t } from '#texts/lang';
import type { NamedBoat } from '../types';

type Kind = 'primary' | 'danger' | '';

/** Drawn by the style: as letters, some devices show them as coloured pictures or not at all. */
const SYMBOLS: Readonly<Record<string, string>> = {
  '🎥': 'film',
  '⬆': 'up',
  '🔒': 'lock',
  '▶': 'play',
  '＋': 'plus',
};

/** A text whose first letter may be a symbol. */
export function worded(text: string): (string | Node)[] {
  const parts = pictured(text);
  const [symbol] = parts;
  if (symbol instanceof HTMLElement) symbol.className = SYMBOLS[symbol.textContent] ?? '';
  return parts;
}

export function button(text: string, act: () => void, kind: Kind = ''): HTMLButtonElement {
  const made = make('button', { type: 'button', className: kind }, ...worded(text));
  made.onclick = () => {
    // Some browsers don't focus a tapped button, but `Rows` finds by the focus where the editor was.
    made.focus({ preventScroll: true });
    act();
  };
  return made;
}

/** A line of text; its kind is its colour. */
export function line(text: string, kind = ''): HTMLParagraphElement {
  return make('p', { className: kind }, ...worded(text));
}

export function actions(...controls: (HTMLElement | null | false)[]): HTMLElement {
  return make('div', { className: 'actions' }, ...controls.filter((one) => !!one));
}

interface BoatChoice {
  label: string;
  roster: readonly NamedBoat[];
  chosen: string | null;
  choose(boat: string | null): void;
}

/** Which boat carried the camera. */
export function boatChoice({ label, roster, chosen, choose }: BoatChoice): HTMLLabelElement {
  const options = roster.map(({ id, name, role }) => {
    const text = role === 'coach' ? `${name || id} ${t('(coach boat)')}` : name || id;
    return new Option(text, id, false, id === chosen);
  });
  if (!chosen) options.unshift(new Option(t('— the boat that carried the camera —'), '', true, true));
  const select = make('select', {}, ...options);
  select.onchange = () => choose(select.value || null);
  return make('label', {}, label, ' ', select);
}
