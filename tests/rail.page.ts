import { Input } from '#race/cockpit/input';
import { RaceUI } from '#race/cockpit/raceui';
import { Race } from '#race/sim/race';
import type { ClassId } from '#race/sim/types';
import { openWater } from '#race/sim/watermap';

const byId = (id: string) => document.getElementById(id)!;

/** The race screen's controls with a race, and nothing drawn under them. */
function openRail() {
  const heard: string[] = [];
  // The callback names `ui`, which is only made further down. That works because it runs on an
  // action, and by then `ui` is there.
  const input = new Input(
    {
      touch: byId('touch'),
      steerPad: byId('steerPad'),
      sheetPad: byId('sheetPad'),
      hikeBtn: byId('hikeBtn'),
    },
    (action) => ui.action(action),
  );
  input.enabled = true;
  const nothing = () => {};
  const ui = new RaceUI({
    world: {
      cam: { mode: 'chase' },
      phoneHud: null,
      phoneOn: true,
      autoLabel: '',
      onAutoMarkTap: null,
      boardVis: () => 0,
      crewAct: nothing,
      bubble: (id, text) => heard.push(`${id}: ${text}`),
      lookBy: nothing,
      zoomBy: nothing,
      lookLock: () => true,
      phonePick: () => null,
    },
    input,
    sound: { on: false },
    say: (text) => heard.push(text),
    toast: (text) => heard.push(text),
    prefs: {},
    savePrefs: nothing,
    app: false,
  });
  for (const id of ['top', 'hud', 'bottom', 'sheetPad', 'hikeBtn']) byId(id).hidden = false;
  byId('hud').classList.add('sailor', 'wet');

  let race: Race;
  return {
    heard,
    start(cls: ClassId) {
      race = new Race({ venue: 'trakai', map: openWater(600), seed: 7, cls, assist: 'sailor' });
      ui.prepare();
      ui.start(race);
      // Draws once, so that the controls already fit the new boat when a test looks for them.
      this.frame({});
    },
    /** One frame with the boat in some state; answers what the race gets from the controls. */
    frame(state: object) {
      // The state stays for later frames too, as the race is not stepped here: water set once
      // remains until a test changes it.
      Object.assign(race.me.st, state);
      ui.frame(performance.now());
      return { ...race.input };
    },
  };
}

declare global {
  interface Window {
    openRail: typeof openRail;
    rail: ReturnType<typeof openRail>;
  }
}

window.openRail = openRail;
