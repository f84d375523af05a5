type Taker = () => void;

const takers: Taker[] = [];

/** Gives the Escape key to whatever opened last, and to that alone; the returned function gives it back. */
export function takeEscape(close: Taker): () => void {
  if (!takers.length) window.addEventListener('keydown', onKey, { capture: true });
  takers.push(close);
  return () => {
    const index = takers.indexOf(close);
    if (index < 0) return;
    takers.splice(index, 1);
    if (!takers.length) window.removeEventListener('keydown', onKey, { capture: true });
  };
}

/** Taken before anyone else on the page hears of the key. */
function onKey(event: KeyboardEvent): void {
  if (event.key !== 'Escape') return;
  event.preventDefault();
  event.stopImmediatePropagation();
  takers.at(-1)?.();
}
