import './pictures.css';

import { make, pictured } from '#base/elements';
import type { Game } from '../game';
import type { GamePrefs } from '../prefs';
import { chipBtn } from './chips';

/** Keeps what the player has chosen, and draws the open sheet from it. */
export function choose(game: Game, change: Partial<GamePrefs>): void {
  Object.assign(game.prefs, change);
  game.savePrefs();
  game.sheets.redraw();
}

export function section(card: HTMLElement, title: string): void {
  card.append(make('h3', { textContent: title }));
}

export function hintLine(card: HTMLElement, text: string): HTMLElement {
  const line = make('p', { className: 'hint-line', textContent: text });
  card.append(line);
  return line;
}

/** A summary of the wind, with its die drawn and kept beside its word. */
export function drawnWind(text: string): (Node | string)[] {
  return text.split(/(🎲[^·]*)/u).map((part) => {
    // The dot before the die must not begin a line.
    if (!part.startsWith('🎲')) return part.replace(/ · $/, '\u00a0· ');
    const choice = make('span', {}, ...pictured(part));
    choice.style.whiteSpace = 'nowrap';
    return choice;
  });
}

/** For chips, which wrap. */
export function row(card: HTMLElement): HTMLElement {
  const element = make('div', { className: 'row2' });
  card.append(element);
  return element;
}

/** For big choices. */
export function gridEl(card: HTMLElement): HTMLElement {
  const element = make('div', { className: 'grid' });
  card.append(element);
  return element;
}

/** A chip that can be on or off. */
export function toggleBtn(label: string, isOn: boolean, onTap: () => void): HTMLButtonElement {
  const button = chipBtn(label, isOn, onTap);
  button.ariaPressed = String(isOn);
  return button;
}

/** Chips of which one is chosen. */
export function chipRow<Value>(
  card: HTMLElement,
  options: readonly (readonly [value: Value, label: string])[],
  chosen: Value | null,
  onPick: (value: Value) => void,
): HTMLElement {
  const line = row(card);
  line.append(...options.map(([value, label]) => toggleBtn(label, value === chosen, () => onPick(value))));
  return line;
}

/** A big choice with a line that explains it. */
export function opt(label: string, hint: string, isOn: boolean, onTap: () => void): HTMLButtonElement {
  const content = [make('b', { textContent: label }), make('small', { textContent: hint })];
  const className = isOn ? 'opt on' : 'opt';
  const button = make('button', { type: 'button', className, onclick: onTap }, ...content);
  button.ariaPressed = String(isOn);
  return button;
}

export function swatch(colour: string, isOn: boolean, onTap: () => void): HTMLButtonElement {
  const button = make('button', { type: 'button', className: isOn ? 'sw on' : 'sw', onclick: onTap });
  button.style.setProperty('--colour', colour);
  button.ariaLabel = colour;
  button.ariaPressed = String(isOn);
  return button;
}
