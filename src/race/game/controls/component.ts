/*
 * Turns actions into changes of the race, the camera, the assistance and the sound. A page button
 * only hands its action to `game.act`, which offers it to the components while a race runs
 * unpaused with no sheet open; it then arrives at `action` here. Presses on the picture take their
 * own way, through `picturePressed`.
 */
import { byId } from '#base/elements';
import type { Action } from '#race/cockpit/input';
import { pushOff } from '#race/sim/physics';
import type { Race } from '#race/sim/race';
import type { World } from '#race/world/world';
import type { Component } from '../component';
import type { Game } from '../game';
import { switchAssist } from './assist';
import { nextCamera, showCamera } from './camera';

/** The page's buttons that do the same as a key. */
const BUTTONS: Readonly<Record<string, Action>> = {
  pauseBtn: 'pause',
  guideBtn: 'guide',
  camBtn: 'cam',
  spinBtn: 'spin',
  pushBtn: 'push',
};

export function makeControls(game: Game, world: World): Component {
  for (const [id, action] of Object.entries(BUTTONS))
    byId(id).addEventListener('click', () => game.act(action));
  const spinBtn = byId('spinBtn');

  const actions: Partial<Record<Action, (race: Race) => void>> = {
    cam: () => nextCamera(game),
    spin: (race) => {
      if (!race.cls.spinnaker) return;
      race.input.spin = !race.input.spin;
      spinBtn.classList.toggle('on', race.input.spin);
    },
    push: ({ me, cls, env }) => {
      // Afloat, nothing happens, yet the action counts as dealt with.
      if (me.st.grounded > 0) pushOff(me.st, cls, env);
    },
    assist: (race) => switchAssist(game, race.assist === 'easy' ? 'sailor' : 'easy'),
    // A click, so that the button's own listeners run too, such as the one that stores the choice.
    sound: () => game.sound.btn.click(),
  };

  // In the view from on board, things in the picture can be tapped: such a press must not reach the helm.
  byId('touch').addEventListener(
    'pointerdown',
    (event) => {
      const isLooking = game.running && !game.sheets.open && game.prefs.cam === 'helm';
      // The components are asked last, and only in the helm view; if none was hit, the press goes
      // on as usual.
      if (!isLooking || !game.components.offer('picturePressed', event.clientX, event.clientY)) return;
      event.stopImmediatePropagation();
      event.preventDefault();
    },
    { capture: true },
  );

  return {
    raceBegins(race) {
      spinBtn.hidden = !race.cls.spinnaker;
      spinBtn.classList.remove('on');
      showCamera(game, world);
      if (game.prefs.tilt) void game.input.enableTilt(true);
    },
    // The camera button's label is translated there.
    relang: () => showCamera(game, world),
    action(action) {
      const does = actions[action];
      if (game.race) does?.(game.race);
      // "pause" is not in the table, so this answers false for it, and `act` pauses unless another
      // component takes it.
      return does !== undefined;
    },
  };
}
