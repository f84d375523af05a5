import { make, pictured } from '#base/elements';
import { t } from '#texts/lang';
import { sessionUrl } from './address';

export interface EntryOptions {
  id: string;
  name: string;
  /** What is known of it; empty ones are left out. */
  facts: readonly string[];
  /** The boat to follow there. */
  boat?: string;
  /** It is the session on show. */
  isShown?: boolean;
}

/** One session of a list, and the way to it. */
export function makeEntry({ id, name, facts, boat, isShown }: EntryOptions, ...more: Node[]): HTMLElement {
  const link = make(
    'a',
    { className: 'entry' },
    make('b', {}, name || t('session')),
    factsLine(isShown ? [...facts, t('open now')] : facts),
  );
  link.dataset.key = `open ${id}`;
  if (isShown) link.ariaCurrent = 'page';
  else link.href = sessionUrl(id, boat);
  return make('li', {}, link, ...more);
}

export function factsLine(facts: readonly string[]): HTMLElement {
  const parts = facts.filter(Boolean).map((fact) => make('span', {}, ...pictured(fact)));
  return make('small', {}, ...parts);
}

export function heading(text: string): HTMLElement {
  return make('h3', {}, text);
}

export function listOf(entries: readonly Node[]): HTMLElement {
  return make('ul', { role: 'list' }, ...entries);
}

/** `key` tells it from the others after a redraw. */
export function pressable(text: string, press: () => void, className: string, key = text): HTMLButtonElement {
  const button = make('button', { type: 'button', onclick: press, className }, ...pictured(text));
  button.dataset.key = key;
  return button;
}
