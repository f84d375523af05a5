import { byId } from '#base/elements';
import { makeDraggable } from '#race/hud/draggable';
import { fitFloating } from '#race/hud/fitting';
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
const FIT_MS = 150;
/** Texts that would be seen to jump if they were moved any later. */
const SUDDEN = ['msg', 'hint', 'gdLine'];

/** Lets the card be dragged, and keeps the floating texts off it. */
export function makeCard(game: Game): Component {
  const element = byId('hud');
  const card = makeDraggable(element, {
    key: PLACE_KEY,
    top: topBarBottom,
    onChange: () => game.components.tell('cardMoved'),
  });
  game.card = card;
  const sudden = new MutationObserver(fitFloating);
  for (const id of SUDDEN) sudden.observe(byId(id), { childList: true, attributeFilter: ['hidden'] });
  let fittedAt = 0;
  let hint: ReturnType<typeof setTimeout> | undefined;
  return {
    raceLeft: () => clearTimeout(hint),
    raceBegins() {
      card.relayout();
      hint = setTimeout(() => {
        game.components.tell('cardMoved');
        card.hintOnce(t('dragHint'), (text, ms) => card.caption(text, ms));
      }, HINT_AFTER);
    },
    write(_race, { now }) {
      if (now - fittedAt < FIT_MS) return;
      fittedAt = now;
      fitFloating();
    },
  };
}

/** The row that movable pieces stay below, px; 0 while there is no bar. */
export function topBarBottom(): number {
  const bar = byId('top');
  return bar.hidden ? 0 : Math.ceil(bar.getBoundingClientRect().bottom) + BELOW_BAR;
}
