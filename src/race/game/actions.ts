import type { Action } from '#race/cockpit/input';
import type { Game } from './game';
import { pause, resume } from './pause/pause';

export function act(game: Game, action: Action): void {
  const { sheets, components, running, paused } = game;
  if (paused) {
    if (action === 'pause') resume(game);
  } else if (sheets.open) {
    if (action === 'enter') pressMainButton(sheets.card!);
  } else if (running && !components.offer('action', action) && action === 'pause') {
    pause(game);
  }
}

/** Enter presses the sheet's button that starts the race, unless another button has the focus. */
function pressMainButton(card: HTMLElement): void {
  if (card.contains(document.activeElement) && document.activeElement !== card) return;
  card.querySelector<HTMLElement>('#goBtn, #againBtn')?.click();
}
