import type { Game } from '../game';

/** Stops the race, but for a live room's, which goes on without waiting for anybody. */
export function pause(game: Game): void {
  if (!game.running || game.paused || game.sheets.open) return;
  game.paused = true;
  void game.sheets.show('pause');
}

export function resume(game: Game): void {
  game.sheets.hide();
  game.paused = false;
  game.input.enabled = true;
}
