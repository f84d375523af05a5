import { byId } from '#base/elements';
import type { Component } from '../component';
import type { Game } from '../game';
import { jumpTo } from '../sessionrun/jump';
import { RecordedVoyage, recordedVoyage } from '../sessionrun/voyage';
import { SessionTimeline } from './timeline';

declare module '../game' {
  interface Game {
    /** There while a recorded session is sailed. */
    timeline?: SessionTimeline | null;
  }
}

/** px between the strip and what stands beside or below it. */
const GAP = 6;

/** Puts the recording's timeline between the top bar and the instruments. */
export function makeSessionTimeline(game: Game): Component {
  const root = document.documentElement;
  const positions = byId('pos');

  /** The strip stops short of the positions, where they reach down to it. */
  function place(): void {
    const element = game.timeline?.element;
    if (!element) return;
    const { left, bottom } = positions.getBoundingClientRect();
    // On a phone they cover it while they are open.
    const leavesRoom = left > root.clientWidth / 2;
    const isInWay = !positions.hidden && bottom > element.offsetTop - GAP && leavesRoom;
    element.style.right = isInWay ? `${root.clientWidth - left + GAP}px` : '';
    root.style.setProperty('--tl', `${element.offsetHeight + GAP}px`);
  }
  game.room!.divide(place);

  function remove(): void {
    if (!game.timeline) return;
    game.timeline.dispose();
    game.timeline = null;
    root.style.removeProperty('--tl');
  }

  return {
    raceLeft: remove,
    raceBegins({ mode }) {
      const voyage = recordedVoyage(game);
      if (!voyage) return;
      const { session } = voyage;
      game.timeline = new SessionTimeline({
        session: session.data,
        isRace: mode !== 'free',
        onJump: (ms) => jumpTo(game, voyage, ms),
        onSailFrom: (at) => void game.sail(new RecordedVoyage(game, session, { race: false, at })),
      });
      const { element } = game.timeline;
      element.dataset.covers = '';
      byId('top').after(element);
      game.room!.measure();
    },
    show() {
      const voyage = game.timeline && recordedVoyage(game);
      if (voyage) game.timeline!.show(voyage.ms);
    },
    tick: () => game.timeline?.writeTime(),
    relang: () => game.timeline?.relang(),
  };
}
