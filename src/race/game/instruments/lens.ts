/*
 * Ties the sail's close-up to the game: the preference enables it, the race's beginning and end
 * start and stop it, and each `show` hands it the player's telltales and boat state. Its place is
 * settled together with the other movable pieces through `game.room`.
 */
import { makeDraggable } from '#race/cockpit/draggable';
import { SailLens } from '#race/world/telltales/lens/lens';
import type { World } from '#race/world/world';
import { t } from '#texts/strings';
import type { Component } from '../component';
import { ORDER } from '../freeroom/component';
import type { Game } from '../game';
import { topBarBottom } from './card';

declare module '../game' {
  interface Game {
    /** The close-up of the sail; there with the 3D picture. */
    lens?: SailLens;
  }
}

export function makeLens(game: Game, world: World): Component {
  const { prefs } = game;
  const { room } = game;
  const lens = new SailLens({
    t,
    top: topBarBottom,
    makeDraggable,
    changed: () => room!.measure(),
  });
  // `game.room` has to exist before this component is made.
  room!.follow({
    order: ORDER.lens,
    elements: () => lens.elements(),
    place: (boxes) => lens.place(boxes),
  });
  // An unset preference counts as on; just an explicit `false` turns the lens off.
  const follow = () => lens.setEnabled(prefs.lens !== false);
  follow();
  game.lens = lens;
  return {
    prefsSaved: follow,
    raceBegins: () => lens.setRunning(true),
    raceLeft: () => lens.setRunning(false),
    show: ({ me }, { now }) => lens.frame(now, world.playerTells(), me.st),
  };
}
