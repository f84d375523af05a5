/*
 * Opens a recorded session: loads the reading code on demand, reads the session and puts up its
 * setup sheet.
 */
import { tryAgain, WHILE_WAITING } from '#base/tryagain';
import { t } from '#texts/strings';
import type { Game } from '../game';
import { loadPicture } from '../picture';
import { attempt } from '../sail';

export function openSession(game: Game, id: string, at: number | null = null): Promise<void> {
  return attempt(game, { text: t('sessLoading'), failure: 'sessFail' }, async (isWanted) => {
    const { readSession } = await tryAgain(() => import('./opened'), WHILE_WAITING);
    const session = await readSession(game, loadPicture(game), { id, at });
    if (!isWanted()) return;
    // Set before the sheet is shown, because drawing that sheet reads it.
    game.session = session;
    await game.sheets.show('setup');
    game.loadScreen.hide();
  });
}
