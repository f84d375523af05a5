/** Where the close-up of the sail is on the page; null while it isn't shown. The page is laid out for it. */
export function lensBox(): DOMRect | null {
  const lens = document.getElementById('lens');
  return lens?.offsetWidth ? lens.getBoundingClientRect() : null;
}
