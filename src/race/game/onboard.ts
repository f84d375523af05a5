/*
 * Connects the race's controls and voices to the game. One RaceUI is made with the world and put
 * on the game for others to use, and the returned component passes race events, actions, presses
 * and frames on to it. Taps on the names of marks are handled separately, as the steering element
 * covers them.
 */
import { byId } from '#base/elements';
import { RaceUI } from '#race/cockpit/raceui';
import type { World } from '#race/world/world';
import { act } from './actions';
import type { Component } from './component';
import type { Game } from './game';
import { hearTaps } from './taps';

declare module './game' {
  interface Game {
    /** The controls and voices of the race; there with the 3D picture. */
    raceUi?: RaceUI;
  }
}

export function makeRaceUI(game: Game, world: World): Component {
  const { input, sound, say, toast, prefs, address, vstats: stats } = game;
  const savePrefs = () => game.savePrefs();
  const ui = new RaceUI({ world, input, sound, say, toast, prefs, savePrefs, app: address.app, stats });
  ui.onAssist = () => act(game, 'assist');
  game.raceUi = ui;
  // A mark's name stands in the picture, under the element that steers.
  hearTaps(byId('touch'), (x, y) => {
    if (!game.running || game.sheets.open) return;
    // elementsFromPoint lists what lies under the finger from the top down, so it also finds a
    // label beneath the touch element, which would get the tap itself.
    const label = document.elementsFromPoint(x, y).find((element) => element.matches('.lbl.auto'));
    if (label instanceof HTMLElement) label.click();
  });
  return {
    raceLeft: () => ui.end(),
    raceMade: () => ui.prepare(),
    // Only a live room's voyage is handed over; for other races the interface gets null.
    raceBegins: (race) => ui.start(race, game.voyage?.kind === 'room' ? game.voyage : null),
    assistChanged(race) {
      ui.sailor = race.assist === 'sailor';
      ui.build();
    },
    relang: () => ui.build(),
    raceEvent: (event) => ui.event(event),
    action: (action) => ui.action(action),
    picturePressed: (x, y) => ui.tap(x, y),
    show: (_, { now }) => ui.frame(now),
  };
}
