import { make } from '#base/elements';
import { t } from '#texts/strings';
import type { Game } from '../game';

/** For a sail that ended without a result. */
export function drawComparisonSheet(game: Game, card: HTMLElement): void {
  card.append(make('h2', { textContent: t('sessCompare') }));
  game.voyage?.drawEnd?.(card);
}
