import type { Game } from '../game';

/** Stops the race, but for a live room's, which goes on without waiting for anybody. */
export function pause(game: Game): void {
  if (!game.running || game.paused || game.sheets.open) return;
  game.paused = true;
  void game.sheets.show('pause');
}

/** Goes on where the player left off, but never without a picture: the sheet says what is missing. */
export function resume(game: Game): void {
  if (game.world?.isLost) return;
  game.sheets.hide();
  game.paused = false;
  game.input.enabled = true;
}
