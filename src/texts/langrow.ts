/*
 * Builds a `details` dropdown with one button per language, appends it to the card and returns it.
 * Opening it places the menu against the window and starts listeners that close it again; closing
 * it removes them. The marked language is fixed when the row is built, so a pick only closes the
 * menu and reports the id.
 */
import { LANGS, type LangId } from './languages';

const EDGE_PX = 8;

/** The language dropdown in a card's corner. It changes no language itself: `onPick` gets the chosen id. */
export function langRow(
  card: HTMLElement,
  { current = 'en', onPick }: { current?: string; onPick?: (id: LangId) => void } = {},
): HTMLDetailsElement {
  // An unknown id falls back to the first language, English.
  const chosen = LANGS.find(({ id }) => id === current) ?? LANGS[0];
  const dropdown = document.createElement('details');
  dropdown.className = 'lang-dd notranslate';
  dropdown.translate = false;

  const summary = document.createElement('summary');
  summary.textContent = chosen.id.toUpperCase();
  summary.title = 'Language';
  summary.setAttribute('aria-label', `Language: ${chosen.label}`);

  const menu = document.createElement('div');
  menu.className = 'lang-menu';
  menu.setAttribute('role', 'menu');
  for (const { id, label } of LANGS) {
    const button = document.createElement('button');
    button.type = 'button';
    button.lang = id;
    button.setAttribute('role', 'menuitemradio');
    button.setAttribute('aria-checked', String(id === chosen.id));
    const code = document.createElement('b');
    code.textContent = id.toUpperCase();
    button.append(code, ` ${label}`);
    button.addEventListener('click', () => {
      dropdown.open = false;
      // Picking the language already marked just closes the menu.
      if (id !== chosen.id) onPick?.(id);
    });
    menu.append(button);
  }

  dropdown.append(summary, menu);
  closeFromOutside(dropdown, card, () => placeMenu(menu, summary));
  if (getComputedStyle(card).position === 'static') card.style.position = 'relative';
  card.append(dropdown);
  return dropdown;
}

/** Against the window rather than the card: a short card would clip the menu. */
function placeMenu(menu: HTMLElement, summary: HTMLElement): void {
  const { clientWidth, clientHeight } = document.documentElement;
  const anchor = summary.getBoundingClientRect();
  // In a window 600 high, a menu of 200 may start at 392 at the lowest, so an anchor ending at 500
  // gives 392 instead of 508. A menu taller than the window starts at the top margin.
  const lowest = Math.max(EDGE_PX, clientHeight - menu.offsetHeight - EDGE_PX);
  menu.style.position = 'fixed';
  menu.style.left = 'auto';
  menu.style.right = `${Math.max(EDGE_PX, clientWidth - anchor.right)}px`;
  menu.style.top = `${Math.min(anchor.bottom + EDGE_PX, lowest)}px`;
}

function closeFromOutside(dropdown: HTMLDetailsElement, card: HTMLElement, onOpen: () => void): void {
  let listening: AbortController | undefined;
  const close = () => {
    dropdown.open = false;
  };
  dropdown.addEventListener('toggle', () => {
    // `toggle` fires on opening and on closing alike, so the listeners of the previous opening go
    // first in both cases.
    listening?.abort();
    if (!dropdown.open) return;
    // The menu is measured only now because a closed one has no height.
    onOpen();
    listening = new AbortController();
    const { signal } = listening;
    const pressed = (event: Event) => {
      if (!dropdown.contains(event.target as Node)) close();
    };
    // Capturing sees the press even if an element inside the page stops it from bubbling.
    window.addEventListener('pointerdown', pressed, { capture: true, signal });
    window.addEventListener('resize', close, { signal });
    // The menu is fixed to the window and would stay behind while its summary scrolls away with
    // the card.
    card.addEventListener('scroll', close, { signal });
  });
}
