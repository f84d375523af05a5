import { pictured } from '#base/elements';

/** An element that the page's document declares. */
export function byId<Kind extends HTMLElement = HTMLElement>(id: string): Kind {
  const element = document.getElementById(id);
  if (!element) throw new Error(`The page has no element "${id}".`);
  return element as Kind;
}

/** Sets a text whose first letter the style may draw. */
export function setPictured(element: Element, text: string): void {
  if (element.textContent !== text) element.replaceChildren(...pictured(text));
}
