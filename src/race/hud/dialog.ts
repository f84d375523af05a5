import './dialog.css';

import { make } from '#base/elements';

interface DialogOptions {
  id: string;
  label: string;
  /** Builds what stands in the card. */
  fill(card: HTMLElement, close: () => void): void;
}

/** Opens a card over the race, which goes on underneath. A tap beside it or Escape closes it; so does what is answered. */
export function openDialog({ id, label, fill }: DialogOptions): () => void {
  document.getElementById(id)?.remove();
  const before = document.activeElement;
  const card = make('div', { className: 'card', tabIndex: -1 });
  const backdrop = make('div', { id, className: 'sheet rx-dialog', role: 'dialog', ariaLabel: label }, card);
  const close = () => {
    if (!backdrop.isConnected) return;
    backdrop.remove();
    if (before instanceof HTMLElement) before.focus({ preventScroll: true });
  };
  backdrop.addEventListener('click', ({ target }) => {
    if (target === backdrop) close();
  });
  backdrop.addEventListener('keydown', (event) => {
    // Its keys are not the boat's.
    event.stopPropagation();
    if (event.key === 'Escape') close();
  });
  fill(card, close);
  document.body.append(backdrop);
  card.focus({ preventScroll: true });
  return close;
}
