/** Never made inert: live regions, so that a screen reader still reads their news out, and what is never seen. */
const UNTOUCHED = '[aria-live], [role="status"], script, style';

/** Leaves a sheet as the only part of the page that keys and fingers reach, and moves the focus to an element in it.
 *  Answers how to end that: the focus goes back to where it was. */
export function makeModal(sheet: HTMLElement, first: HTMLElement): () => void {
  const before = document.activeElement;
  // What a sheet below this one has made inert stays so when this one closes.
  const behind = [...document.body.children].filter(
    (element): element is HTMLElement =>
      element instanceof HTMLElement && element !== sheet && !element.inert && !element.matches(UNTOUCHED),
  );
  for (const element of behind) element.inert = true;
  first.focus({ preventScroll: true });
  return () => {
    for (const element of behind) element.inert = false;
    if (before instanceof HTMLElement && before.isConnected) before.focus({ preventScroll: true });
  };
}
