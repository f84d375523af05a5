/*
 * Fills the pause sheet with the ways to go on or leave, and lets the components add their
 * settings below. A voyage may bring its own chips instead of restart and quit.
 */
import { make } from '#base/elements';
import { t } from '#texts/strings';
import { chipBtn, closeBtn } from '../chrome/chips';
import { hintLine } from '../chrome/choices';
import type { Game } from '../game';
import { resume } from './pause';

export function drawPause(game: Game, card: HTMLElement): void {
  const goOn = () => resume(game);
  const resumeBtn = chipBtn(t('resume'), true, goOn);
  // While the picture is lost this button is off, and the close button has no effect either, since
  // resume returns early.
  resumeBtn.disabled = game.world!.isLost;
  const chips = game.voyage?.pauseChips?.() ?? [
    chipBtn(t('restart'), false, () => void game.sailAgain()),
    chipBtn(t('quit'), false, () => game.toMenu()),
  ];
  card.append(
    closeBtn(goOn),
    make('h2', { textContent: t('title') }),
    make('div', { className: 'row2' }, resumeBtn, ...chips),
  );
  if (game.world!.isLost) hintLine(card, t('pictureGone')).role = 'status';
  game.components.tell('settings', card);
}
