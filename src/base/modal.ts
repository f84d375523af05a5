/** Never made inert: live regions, so that a screen reader still reads their news out, and what is never seen. */
const UNTOUCHED = '[aria-live], [role="status"], script, style';

interface Modal {
  element: HTMLElement;
  /** Has the focus first, and when what had it later is gone. */
  first: HTMLElement;
  /** Had the focus when something else came to lie on top. */
  left: Element | null;
}

/** All that is open, in the order of opening. */
const open: Modal[] = [];
let top: Modal | null = null;
/** Had the focus before anything was open. */
let leftOnPage: Element | null = null;
/** What is added to the page while something is open lies behind that, too. */
let additions: MutationObserver | undefined;

/** Opens a sheet as the only part of the page that keys and fingers reach, for as long as none lies above it: a higher
 *  `z-index` does, and of equal ones the later. The focus moves to an element in it. Answers how to end that, in whatever
 *  order others open and close; the focus goes back to where it was. */
export function makeModal(element: HTMLElement, first: HTMLElement): () => void {
  const modal: Modal = { element, first, left: null };
  open.push(modal);
  arrange();
  return () => {
    const index = open.indexOf(modal);
    if (index < 0) return;
    open.splice(index, 1);
    arrange();
  };
}

/** Finds what lies on top, and gives it the page and the focus. */
function arrange(): void {
  const former = top;
  top = open.reduce<Modal | null>(
    (highest, one) => (highest && levelOf(highest.element) > levelOf(one.element) ? highest : one),
    null,
  );
  additions ??= new MutationObserver(lockRest);
  if (top) additions.observe(document.body, { childList: true });
  else additions.disconnect();
  const { activeElement } = document;
  lockRest();
  if (top === former) return;
  if (former) former.left = activeElement;
  else leftOnPage = activeElement;
  if (!focus(top ? top.left : leftOnPage) && top) focus(top.first);
}

/** The only place that decides which of the page's parts are inert. What lies higher can be used: the check of a person,
 *  or the passwords that a browser's extension offers. */
function lockRest(): void {
  const level = top ? levelOf(top.element) : 0;
  for (const element of document.body.children) {
    if (!(element instanceof HTMLElement)) continue;
    const isBehind =
      top !== null &&
      !element.contains(top.element) &&
      !element.matches(UNTOUCHED) &&
      levelOf(element) <= level;
    if (element.inert !== isBehind) element.inert = isBehind;
  }
}

function levelOf(element: HTMLElement): number {
  return Number(getComputedStyle(element).zIndex) || 0;
}

/** Answers whether the element could take it: it may be gone, hidden or behind a sheet by then. */
function focus(element: Element | null): boolean {
  if (!(element instanceof HTMLElement)) return false;
  element.focus({ preventScroll: true });
  return document.activeElement === element;
}
