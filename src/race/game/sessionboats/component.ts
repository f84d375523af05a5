import { byId, make, setText } from '#base/elements';
import type { World } from '#race/world/world';
import { t } from '#texts/strings';
import type { Component } from '../component';
import type { Game } from '../game';
import { recordedVoyage } from '../sessionrun/voyage';
import { hearTaps } from '../taps';
import { Boats } from './boats';
import { BoatsPanel } from './panel';

/** Opens the session's boats: from the positions, and by a tap on a boat. */
export function makeSessionBoats(game: Game, world: World): Component {
  const top = byId('top');
  const positions = byId('pos');
  const isNarrow = matchMedia('(max-width: 600px)');
  const count = make('span');
  const button = make(
    'button',
    { type: 'button', className: 'boats', hidden: true },
    make('i', { className: 'boat-icon' }),
    count,
  );
  positions.querySelector('.pos-head')!.append(button);
  let panel: BoatsPanel | null = null;

  // On the way down, before the positions hear of the tap and fold.
  positions.addEventListener(
    'click',
    (event) => {
      const target = event.target as Element;
      const isButton = button.contains(target);
      const boat = target.closest<HTMLElement>('[data-boat]')?.dataset['boat'];
      const isFolded = positions.classList.contains('folded');
      if (!panel || !(isButton || (boat && !isFolded))) return;
      // On a phone the panel needs their room: the tap folds them as well.
      if (isFolded || !isNarrow.matches) event.stopPropagation();
      if (!isButton) panel.toCard(boat!);
      else if (panel.isListOpen) panel.close();
      else panel.toList();
    },
    { capture: true },
  );

  hearTaps(byId('touch'), (x, y) => {
    const boat = panel && boatAt(world, x, y);
    if (boat) panel!.toCard(boat);
  });

  // Before the game hears of the key, and pauses.
  document.addEventListener('keydown', (event) => {
    if (event.key !== 'Escape' || !panel?.isOpen || game.sheets.open) return;
    event.stopPropagation();
    panel.close();
  });

  function remove(): void {
    panel?.element.remove();
    panel = null;
    button.hidden = true;
    top.classList.remove('recorded', 'ranked');
  }

  function relang(): void {
    button.ariaLabel = t('blTitle');
  }

  return {
    relang,
    raceLeft: remove,
    raceBegins(race) {
      const voyage = recordedVoyage(game);
      if (!voyage) return;
      const boats = new Boats(voyage, race);
      panel = new BoatsPanel(boats, (id, name) => game.timeline?.showBoat(id, name));
      top.after(panel.element);
      setText(count, String(boats.fleet.length));
      relang();
      button.hidden = false;
      top.classList.add('recorded');
      top.classList.toggle('ranked', race.mode !== 'free');
    },
    tick: () => panel?.write(),
  };
}

/** A tap means a boat when its name is there or so far above, px: the boat stands below its name. */
const BELOW_NAME = [0, 20, 40];

function boatAt(world: World, x: number, y: number): string | null {
  for (const below of BELOW_NAME) {
    const id = world.labelAt(x, y - below);
    const boat = world.race?.boats.find((one) => one.id === id);
    if (boat?.rec && !boat.scenery && !boat.recOff) return boat.rec.boatId;
  }
  return null;
}
