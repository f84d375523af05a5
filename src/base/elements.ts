type Content = string | Node;

/** An element that the page's document declares. */
export function byId<Kind extends HTMLElement = HTMLElement>(id: string): Kind {
  const element = document.getElementById(id);
  if (!element) throw new Error(`The page has no element "${id}".`);
  return element as Kind;
}

/** An element with its properties and what stands in it. */
export function make<Tag extends keyof HTMLElementTagNameMap>(
  tag: Tag,
  properties: Partial<HTMLElementTagNameMap[Tag]> = {},
  ...content: Content[]
): HTMLElementTagNameMap[Tag] {
  const element = Object.assign(document.createElement(tag), properties);
  element.append(...content);
  return element;
}

/** A text with an element in place of its `{name}`, wherever a translation puts that. */
export function textAround(text: string, name: string, element: Element): Content[] {
  const [before = '', ...after] = text.split(`{${name}}`);
  return [before, element, after.join('')];
}

/** A text that may begin with a picture letter. That gets an element of its own, so that the style can draw it: not
 *  every device has one. */
export function pictured(text: string): Content[] {
  const letter = /^[\p{Extended_Pictographic}＋]/u.exec(text)?.[0] ?? '';
  return letter ? [make('i', { textContent: letter }), text.slice(letter.length)] : [text];
}

/** Writes only what changed: a text set again costs the browser a layout. */
export function setText(element: Element, text: string): void {
  if (element.textContent !== text) element.textContent = text;
}

/** The same for a text that may begin with a picture letter. */
export function setPictured(element: Element, text: string): void {
  if (element.textContent !== text) element.replaceChildren(...pictured(text));
}
