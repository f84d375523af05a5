import { t } from '#texts/strings';
import { gridEl, opt } from '../chrome/choices';
import type { Game } from '../game';

const TOAST_MS = 2600;

/** The menu's way to the recorded sessions. */
export function sessionsSection(card: HTMLElement, game: Game): void {
  const isOffline = !navigator.onLine;
  const hint = t(isOffline ? 'needsConn' : 'sessMenuHint');
  const button = opt(t('sessTitle'), hint, false, () => {
    // The connection may be back by now, or gone.
    if (navigator.onLine) game.toSheet('sessions');
    else game.toast(t('needsConn'), TOAST_MS);
  });
  button.classList.toggle('nofit', isOffline);
  const grid = gridEl(card);
  grid.classList.add('to-sessions');
  grid.append(button);
}
