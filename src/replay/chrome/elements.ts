/** An element that the page's document declares. */
export function byId<Kind extends HTMLElement = HTMLElement>(id: string): Kind {
  const element = document.getElementById(id);
  if (!element) throw new Error(`The page has no element "${id}".`);
  return element as Kind;
}

/** Writes only what changed: a text set again costs the browser a layout. */
export function setText(element: Element, text: string): void {
  if (element.textContent !== text) element.textContent = text;
}

/** Sets a text that may begin with a picture letter. It gets an element of its own, so that the style can draw it:
 *  not every device has one. */
export function setPictured(element: Element, text: string): void {
  if (element.textContent === text) return;
  const letter = /^\p{Extended_Pictographic}/u.exec(text)?.[0] ?? '';
  const picture = document.createElement('i');
  picture.textContent = letter;
  element.replaceChildren(...(letter ? [picture] : []), text.slice(letter.length));
}
