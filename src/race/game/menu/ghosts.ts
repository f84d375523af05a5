/*
 * Offers the stored runs of the race that the current choices would make as ghosts to sail
 * against. The key of that race finds its record, and the best and the last run each get a toggle
 * showing their time. With nothing to offer, a hint takes the place of the chips.
 */
import { ghostKey } from '#race/sim/ghost';
import { windKey } from '#race/sim/wind';
import { t } from '#texts/strings';
import { choose, hintLine, row, section, toggleBtn } from '../chrome/choices';
import { fmtTime } from '../format';
import type { Game } from '../game';
import { lapCode, seedFor, windFor } from '../start/nextrace';
import { meetsFriend } from './friendline';

/** Whom the next race can be sailed against besides boats. */
export function ghostSection(card: HTMLElement, game: Game): void {
  const { prefs, ghosts } = game;
  section(card, t('ghosts'));
  // Venue, class, seed, laps and wind all go into the key, so changing one of them looks up a
  // different record.
  const key = ghostKey(prefs.venue, prefs.cls, seedFor(game), lapCode(prefs)) + windKey(windFor(prefs));
  const { best, bestTime, last, lastTime } = ghosts.get(key) ?? {};
  const chips: HTMLElement[] = [];
  const add = (field: 'ghostBest' | 'ghostLast', time: number | null | undefined) => {
    const label = `${t(field)} · ${fmtTime(time)}`;
    chips.push(toggleBtn(label, prefs[field], () => choose(game, { [field]: !prefs[field] })));
  };
  if (best) add('ghostBest', bestTime);
  if (last) add('ghostLast', lastTime);
  // This chip is shown as on and its press does nothing: meetsFriend alone decides whether it is
  // there.
  if (meetsFriend(game)) chips.push(toggleBtn(t('ghostFriend'), true, () => {}));
  if (chips.length) row(card).append(...chips);
  else hintLine(card, t('ghostNone'));
}
