import { t } from '#texts/strings';
import type { Game } from '../game';
import { attempt } from '../sail';

/** Opens a recorded session for the player to choose how to sail it; `at`: the moment to start from, epoch ms. Never
 *  fails: the player is told. */
export function openSession(game: Game, id: string, at: number | null = null): Promise<void> {
  return attempt(game, t('sessLoading'), async (isWanted) => {
    const { readSession } = await import('./opened');
    const session = await readSession(game, id, at);
    if (!isWanted()) return;
    game.session = session;
    await game.sheets.show('setup');
    game.loadScreen.hide();
  });
}
