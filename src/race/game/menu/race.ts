/*
 * Draws the menu's choices about the race itself: its mode, length, start sequence and way of
 * steering. Each section reads the preferences as they are when it is drawn and hands a press to
 * choose as a partial change. The mode decides which of the others appear: free sailing has no
 * start sequence, and only daily and custom races offer a length.
 */
import { dayKey } from '#race/sim/daily';
import { t } from '#texts/strings';
import { chipRow, choose, drawnWind, gridEl, hintLine, opt, section } from '../chrome/choices';
import type { Game } from '../game';
import type { GameMode, GamePrefs } from '../prefs';
import { windSummary } from '../wind/summary';

/**
 * The second and third entries are text keys, looked up when the section is drawn.
 */
const MODES: readonly [mode: GameMode, label: string, hint: string][] = [
  ['daily', 'modeDaily', 'dailyOf'],
  ['custom', 'modeCustom', 'modeCustomHint'],
  ['free', 'modeFree', 'modeFreeHint'],
  ['starts', 'modeStarts', 'modeStartsHint'],
];

export function modeSection(card: HTMLElement, game: Game): void {
  const { prefs } = game;
  section(card, t('mode'));
  const day = dayKey();
  const options = MODES.map(([mode, label, hint]) =>
    opt(t(label), t(hint, { day }), mode === prefs.mode, () => choose(game, { mode })),
  );
  const grid = gridEl(card);
  grid.classList.add('modes');
  grid.append(...options);
}

interface Length {
  label: string;
  prefs: Partial<GamePrefs>;
}

/**
 * The order matters: lengthSection finds the current entry by its index. A quick race names no
 * laps, so choosing it passes on no lap count.
 */
const LENGTHS: readonly Length[] = [
  { label: 'lenQuick', prefs: { len: 'quick' } },
  { label: 'lenFull', prefs: { len: 'full', laps: 1 } },
  { label: 'lenFull2', prefs: { len: 'full', laps: 2 } },
];

export function lengthSection(card: HTMLElement, game: Game): void {
  const { mode, len, laps, wind, tod } = game.prefs;
  if (mode === 'custom') {
    const line = hintLine(card, `${t('modeCustom')}: `);
    line.id = 'mySum';
    line.append(...drawnWind(windSummary(wind, null, tod)));
  }
  if (mode !== 'daily' && mode !== 'custom') return;
  section(card, t('raceLen'));
  // Quick is entry 0 and a full race stands at its number of laps: full with 2 laps gives
  // LENGTHS[2]. A third lap count would need its own entry here.
  const chosen = LENGTHS[len === 'quick' ? 0 : laps]!;
  const options = LENGTHS.map((length) => [length, t(length.label)] as const);
  chipRow(card, options, chosen, ({ prefs }) => choose(game, prefs));
}

export function sequenceSection(card: HTMLElement, game: Game): void {
  if (game.prefs.mode === 'free') return;
  section(card, t('seqTitle'));
  const options = [
    [30, t('seq30')],
    [60, t('seq60')],
  ] as const;
  chipRow(card, options, game.prefs.seq, (seq) => choose(game, { seq }));
}

export function steeringSection(card: HTMLElement, game: Game): void {
  section(card, t('assist'));
  const options = [
    ['easy', t('assistEasy')],
    ['sailor', t('assistSailor')],
  ] as const;
  chipRow(card, options, game.prefs.assist, (assist) => choose(game, { assist }));
}
