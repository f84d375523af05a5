/*
 * Draws the wind and time-of-day choices into a card, starting from the stored preferences. The
 * wind is parsed once per drawing, and each control hands its part to `change`, which merges it
 * into that parsed choice and passes the whole, as text, to `choose`. While a live room or a
 * recorded session with a wind text is running, or in daily mode, the rows are still drawn but
 * can't be used.
 */
import './wind.css';

import { make } from '#base/elements';
import { TODS } from '#race/sim/timeofday';
import {
  beaufort,
  formatWind,
  GUSTS,
  parseWind,
  SHIFTS,
  STRENGTHS,
  strengthOf,
  type WindChoice,
} from '#race/sim/wind';
import { t } from '#texts/strings';
import { chipRow, choose, hintLine, section, toggleBtn } from '../chrome/choices';
import type { Game } from '../game';
import { windDial } from './dial';

/** What "Choose the wind" begins with. */
const FIRST_CHOICE: WindChoice = { dir: null, kn: 10, gust: 'normal', shift: 'normal' };
/**
 * Text, as an input's `min` and `max` are string properties.
 */
const SLIDER = { min: '2', max: '28' };
/** Optimists are usually sent home from here on, knots. */
const TOO_MUCH_KN = 20;

/** The player's own wind and time of day, where the race can have them. */
export function envRows(card: HTMLElement, game: Game): void {
  const { prefs, running, voyage } = game;
  const isLive = running && voyage?.kind === 'room';
  // Only a running recorded session gives its wind text, which then stands as the hint in place of
  // the live or daily one.
  const recorded = running && voyage?.kind === 'recorded' ? voyage.windText : undefined;
  const isFixed = isLive || recorded !== undefined || prefs.mode === 'daily';
  // Appends at the moment of the call, so each box has to be asked for after its heading and hint.
  // `inert` keeps both taps and keyboard focus out of everything inside.
  const box = () => {
    const element = make('div', { className: 'env', inert: isFixed });
    card.append(element);
    return element;
  };

  section(card, t('envWind'));
  if (isFixed) hintLine(card, recorded ?? t(isLive ? 'envLive' : 'envDaily'));
  windRows(box(), game);
  section(card, t('envTime'));
  const times = TODS.map((tod) => [tod, t(`tod_${tod}`)] as const);
  chipRow(box(), times, prefs.tod, (tod) => choose(game, { tod }));
}

function windRows(card: HTMLElement, game: Game): void {
  // Null means that the wind is left to surprise; the dial and the column are then not drawn.
  const choice = parseWind(game.prefs.wind);
  const set = (wind: WindChoice | null) => choose(game, { wind: formatWind(wind) });
  const ways = [
    [false, t('envSurprise')],
    [true, t('envChoose')],
  ] as const;
  chipRow(card, ways, choice !== null, (own) => {
    // Tapping the way that is already chosen must do nothing, or "choose" would put `FIRST_CHOICE`
    // over the player's own wind.
    if (own !== (choice !== null)) set(own ? FIRST_CHOICE : null);
  });
  if (!choice) return;
  // A part replaces only its own field: with 10 knots chosen, `{ kn: 14 }` keeps direction, gusts
  // and shifts.
  const change = (part: Partial<WindChoice>) => set({ ...choice, ...part });
  card.append(
    make(
      'div',
      { className: 'wind-box' },
      windDial(choice.dir, (dir) => change({ dir })),
      windColumn(choice, change, game.prefs.cls === 'optimist'),
    ),
  );
  hintLine(card, t('envWaves'));
}

function windColumn(
  { dir, kn, gust, shift }: WindChoice,
  change: (part: Partial<WindChoice>) => void,
  isOptimist: boolean,
): HTMLElement {
  const column = make(
    'div',
    {},
    toggleBtn(t('envUsual'), dir === null, () => change({ dir: null })),
  );
  const big = make('p', { className: 'wind-kn' });
  const warning = make('p', { className: 'wind-warn' });
  // Changes only the texts, so it can follow the slider without storing anything.
  const say = (knots: number) => {
    big.textContent = `${t(`env_${strengthOf(knots)}`)} · ${knots} kn · ${t('envBft', { f: beaufort(knots) })}`;
    warning.textContent = isOptimist && knots >= TOO_MUCH_KN ? t('envOptStrong') : '';
  };
  const slider = make('input', { type: 'range', ...SLIDER, value: String(kn) });
  slider.ariaLabel = t('envStrength');
  slider.addEventListener('input', () => say(slider.valueAsNumber));
  // `input` fires all through a drag, `change` once the value is settled, so only the final
  // strength is stored.
  slider.addEventListener('change', () => change({ kn: slider.valueAsNumber }));
  say(kn);
  column.append(big, slider);

  const strengths = STRENGTHS.map(({ id, lo, hi }) => [id, `${t(`env_${id}`)} ${lo}–${hi}`] as const);
  // A strength stands for a range of knots, so picking one sets the `kn` of its entry; the slider
  // can then refine it.
  chipRow(column, strengths, strengthOf(kn), (picked) =>
    change({ kn: STRENGTHS.find(({ id }) => id === picked)!.kn }),
  );
  // Added even when empty, so that `say` can fill it during a drag.
  column.append(warning);
  const gusts = GUSTS.map((id) => [id, t(`envG_${id}`)] as const);
  chipRow(column, gusts, gust, (picked) => change({ gust: picked }));
  const shifts = SHIFTS.map((id) => [id, t(`envS_${id}`)] as const);
  chipRow(column, shifts, shift, (picked) => change({ shift: picked }));
  return column;
}
