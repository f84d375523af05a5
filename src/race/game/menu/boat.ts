/*
 * Draws the menu's choice of boat and, for the one class that has it, the choice of rig. Both read
 * the present choice from `game.prefs` and hand a new one to `choose`.
 */
import { CLASSES, withRig } from '#race/sim/classes';
import type { ClassId, RigKey } from '#race/sim/types';
import { type TextKey, t } from '#texts/strings';
import { chipRow, choose, gridEl, hintLine, opt, section } from '../chrome/choices';
import type { Game } from '../game';

const RIGS: readonly (readonly [rig: RigKey, name: string])[] = [
  ['ilca7', 'ILCA 7'],
  ['ilca6', 'ILCA 6'],
  ['ilca4', 'ILCA 4'],
];
const TOAST_MS = 2600;

export function boatSection(card: HTMLElement, game: Game): void {
  const { prefs, venues, toast } = game;
  section(card, t('boat'));
  const options = (Object.keys(CLASSES) as ClassId[]).map((cls) => {
    const fits = venues.fitsAt(prefs.venue, cls);
    const hint = t(fits ? (`clsHint_${cls}` satisfies TextKey) : 'clsNoFit');
    // A chosen class that does not fit the venue is not marked, so the grid may show no choice at
    // all.
    const option = opt(t(`cls_${cls}` satisfies TextKey), hint, fits && cls === prefs.cls, () => {
      // The option stays clickable, so that a tap can tell why this class cannot be had here.
      if (fits) choose(game, { cls });
      else toast(t('clsNoFit'), TOAST_MS);
    });
    option.classList.toggle('nofit', !fits);
    return option;
  });
  gridEl(card).append(...options);
}

/** Before the race, since on the water it cannot be changed. */
export function rigSection(card: HTMLElement, game: Game): void {
  if (game.prefs.cls !== 'ilca') return;
  section(card, t('rig'));
  const options = RIGS.map(([rig, name]) => {
    // The area is taken from the class as the simulation rigs it, so the label follows any change
    // there.
    const { area } = withRig(CLASSES.ilca, rig).rig;
    return [rig, `${name} · ${area} m²`] as const;
  });
  chipRow(card, options, game.prefs.rig, (rig) => choose(game, { rig }));
  hintLine(card, t('rigHint'));
}
