import { make } from '#base/elements';
import { t } from '#texts/strings';
import { chipBtn, closeBtn } from '../chrome/chips';
import type { Game } from '../game';
import { resume } from './pause';

export function drawPause(game: Game, card: HTMLElement): void {
  const goOn = () => resume(game);
  const chips = game.voyage?.pauseChips?.() ?? [
    chipBtn(t('restart'), false, () => void game.sailAgain()),
    chipBtn(t('quit'), false, () => game.toMenu()),
  ];
  card.append(
    closeBtn(goOn),
    make('h2', { textContent: t('title') }),
    make('div', { className: 'row2' }, chipBtn(t('resume'), true, goOn), ...chips),
  );
  game.components.tell('settings', card);
}
