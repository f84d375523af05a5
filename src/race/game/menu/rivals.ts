/*
 * Sets how many computer boats sail and how good they are; free sailing has no such section. The
 * minus and plus chips stand around the count, followed by one toggle for each level.
 */
import { make } from '#base/elements';
import { clamp } from '#base/numbers';
import { t } from '#texts/strings';
import { chipBtn } from '../chrome/chips';
import { choose, row, section, toggleBtn } from '../chrome/choices';
import type { Game } from '../game';

const MOST_RIVALS = 9;
const LEVELS = [
  ['easy', 'levelEasy'],
  ['medium', 'levelMedium'],
  ['hard', 'levelHard'],
] as const;

export function rivalsSection(card: HTMLElement, game: Game): void {
  const { mode, ai, level } = game.prefs;
  if (mode === 'free') return;
  section(card, t('rivals'));
  const step = (label: string, by: number) => {
    // The count is the one from when the section was drawn, kept within 0 to 9: at 9 plus gives 9
    // again, at 0 minus gives 0.
    const button = chipBtn(label, false, () => choose(game, { ai: clamp(ai + by, 0, MOST_RIVALS) }));
    button.ariaLabel = `${t('rivals')} ${label}1`;
    return button;
  };
  row(card).append(
    step('−', -1),
    make('output', { className: 'count', value: String(ai) }),
    step('+', 1),
    ...LEVELS.map(([id, key]) => toggleBtn(t(key), id === level, () => choose(game, { level: id }))),
  );
}
