/*
 * Fills a card with the wind rows, one chip per layer and one per switch. Chips show the state
 * they were drawn with.
 */
import './settings.css';

import { t } from '#texts/strings';
import { choose, row, section, toggleBtn } from '../chrome/choices';
import type { Game } from '../game';
import { LAYERS, type RaceLayerId } from '../prefs';
import { envRows } from '../wind/rows';
import { SWITCHES } from './switches';

const LAYER_TEXTS: Readonly<Record<RaceLayerId, string>> = {
  grid: 'layerGrid',
  lay: 'layerLay',
  zone: 'layerZone',
  line: 'layerLine',
  wind: 'layerWind',
  shadow: 'layerShadow',
};

/** What the menu and the pause sheet let the player change. */
export function settingsRows(card: HTMLElement, game: Game): void {
  envRows(card, game);

  section(card, t('layersTitle'));
  const { layers } = game.prefs;
  const layerChips = LAYERS.map((id) => {
    const isOn = layers.includes(id);
    // Worked out while drawing, without altering prefs.layers: with grid and lay on, the lay chip
    // holds ['grid'] and the wind chip ['grid', 'lay', 'wind'].
    const switched = isOn ? layers.filter((other) => other !== id) : [...layers, id];
    return toggleBtn(t(LAYER_TEXTS[id]), isOn, () => choose(game, { layers: switched }));
  });
  row(card).append(...layerChips);

  section(card, t('settings'));
  const switches = SWITCHES.map(({ label, state, isOn, tap }) => {
    const chip = toggleBtn(t(state(game)), isOn(game), async () => {
      // Turning tilt on is asynchronous, so its outcome is awaited. The tap has changed the state
      // itself, which is why choose gets no changes.
      await tap(game);
      choose(game, {});
    });
    chip.prepend(`${t(label)}: `);
    return chip;
  });
  const line = row(card);
  line.classList.add('switches');
  line.append(...switches);
}
