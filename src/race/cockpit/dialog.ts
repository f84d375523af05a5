import './dialog.css';

import { make } from '#base/elements';
import { makeModal } from '#base/modal';

interface DialogOptions {
  id: string;
  label: string;
  /** Builds what stands in the card. */
  fill(card: HTMLElement, close: () => void): void;
}

/** How to close each dialog that is open, by its id. */
const closers = new Map<string, () => void>();

/** Opens a card over the race, which goes on underneath, and over the page's sheets: one that comes meanwhile, as the
 *  results do, waits below until the player has read the card. A tap beside it, Escape and the returned function close
 *  it. */
export function openDialog({ id, label, fill }: DialogOptions): () => void {
  closers.get(id)?.();
  const card = make('div', { className: 'card', tabIndex: -1 });
  const backdrop = make('div', { id, className: 'sheet rx-dialog', role: 'dialog', ariaLabel: label }, card);
  const close = () => {
    if (!backdrop.isConnected) return;
    backdrop.remove();
    closers.delete(id);
    release();
  };
  backdrop.addEventListener('click', ({ target }) => {
    if (target === backdrop) close();
  });
  backdrop.addEventListener('keydown', (event) => {
    // Keys pressed in the dialog must not steer the boat.
    event.stopPropagation();
    if (event.key === 'Escape') close();
  });
  fill(card, close);
  document.body.append(backdrop);
  const release = makeModal(backdrop, card);
  closers.set(id, close);
  return close;
}
