/*
 * Reads a recorded session, hands it to the game and only then opens the setup sheet; when the
 * read is no longer wanted, game.session stays as it was.
 */
import { t } from '#texts/strings';
import type { Game } from '../game';
import { loadPicture } from '../picture';
import { attempt } from '../sail';

export function openSession(game: Game, id: string, at: number | null = null): Promise<void> {
  return attempt(game, t('sessLoading'), async (isWanted) => {
    const { readSession } = await import('./opened');
    const session = await readSession(game, loadPicture(game), { id, at });
    if (!isWanted()) return;
    game.session = session;
    await game.sheets.show('setup');
    game.loadScreen.hide();
  });
}
