import { byId } from '#base/elements';
import { makeDraggable } from '#race/cockpit/draggable';
import { t } from '#texts/strings';
import type { Component } from '../component';
import type { Game } from '../game';

declare module '../game' {
  interface Game {
    /** The instrument card, which the player can drag elsewhere. */
    card?: ReturnType<typeof makeDraggable>;
  }
}

const PLACE_KEY = 'ventrellorace.hudpos.v1';
const BELOW_BAR = 6;
/** After the start, when the card has its rows and the player has looked around, ms. */
const HINT_AFTER = 3400;

/** Lets the card be dragged. */
export function makeCard(game: Game): Component {
  const element = byId('hud');
  const card = makeDraggable(element, { key: PLACE_KEY, top: topBarBottom });
  game.card = card;
  let hint: ReturnType<typeof setTimeout> | undefined;
  return {
    raceLeft: () => clearTimeout(hint),
    raceBegins() {
      const caption = () => card.hintOnce(t('dragHint'), (text, ms) => card.caption(text, ms));
      hint = setTimeout(caption, HINT_AFTER);
    },
  };
}

/** The row that movable pieces stay below, px; 0 while there is no bar. */
export function topBarBottom(): number {
  const bar = byId('top');
  return bar.hidden ? 0 : Math.ceil(bar.getBoundingClientRect().bottom) + BELOW_BAR;
}
