import { make } from '#base/elements';

/** Drawn by the style: as letters, some devices show them as coloured pictures or not at all. */
export type Icon =
  | 'list'
  | 'more'
  | 'float'
  | 'split'
  | 'bigger'
  | 'smaller'
  | 'close'
  | 'muted'
  | 'loud'
  | 'previous'
  | 'next'
  | 'whistle';

export function iconButton(icon: Icon, onclick: () => void): HTMLButtonElement {
  return make('button', { type: 'button', onclick }, make('i', { className: icon }));
}

export function setIcon(button: HTMLButtonElement, icon: Icon): void {
  button.querySelector('i')!.className = icon;
}

/** A button without words says what it does to a pointer, and to who can't see it. */
export function label(button: HTMLElement, title: string, name = title): void {
  button.title = title;
  button.ariaLabel = name;
}
