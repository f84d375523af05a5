import { Race } from '#race/sim/race';
import type { AiLevel, RaceFormat } from '#race/sim/types';
import { type CameraMode, World } from '#race/world/world';
import { readIndex } from '#world/venue/files';
import { labelContainer } from './fleet';
import { bringPhone } from './phone';
import type { Subject } from './subjects';

const DEFAULTS = { place: 'trakai', boats: 10, air: 'u,12,n,n', level: 'hard' };
/** Frames that the camera is given to settle before a held race stands still. */
const SETTLING = 3;

declare global {
  interface Window {
    world?: World;
    race?: Race;
  }
}

/** race=optimist (or ilca, platu): a race of computer sailors as the game draws it, with its own light and cameras.
 *
 *  place=trakai  boats=10  air=u,12,n,n (the wind as in the game's address)  seed=1  fmt=quick  laps=1  level=hard
 *  clock=-5 (race seconds to start from)  held=1 stands still there
 *  eye=chase, helm, top or free; key C changes it, a drag looks around  tod=dusk  shown=grid,lay,zone,line,wind,shadow
 *  Key G shows the phone on board large. */
export const race: Subject = async (cls, { view, keys }) => {
  const world = takeOver(view.renderer.domElement);
  // The bench's own picture is not wanted any more.
  view.resize = view.render = () => {};
  view.renderer.domElement.remove();
  const place = keys.get('place') ?? DEFAULTS.place;
  const entry = (await readIndex('./venues/')).find(({ id }) => id === place);
  if (!entry) throw new Error('no such venue');
  world.tod = keys.get('tod');
  const venue = await world.setVenue(entry);
  const sailed = new Race({
    venue: place,
    map: venue.map,
    focus: venue.focus,
    cls,
    seed: Number(keys.get('seed') ?? 1),
    nAI: Number(keys.get('boats') ?? DEFAULTS.boats) - 1,
    windParams: keys.get('air') ?? DEFAULTS.air,
    fmt: (keys.get('fmt') ?? 'full') as RaceFormat,
    laps: Number(keys.get('laps') ?? 1),
    level: (keys.get('level') ?? DEFAULTS.level) as AiLevel,
    autopilot: DEFAULTS.level as AiLevel,
    player: { sail: '707', nation: 'LTU', hull: '#ffffff', accent: '#ff5b2e' },
  });
  const clock = Number(keys.get('clock') ?? -10);
  while (sailed.t < clock) sailed.step();
  const feedPhone = bringPhone(world, sailed);
  await world.setRace(sailed, [], new Set((keys.get('shown') ?? '').split(',')));
  world.cam.mode = (keys.get('eye') ?? 'chase') as CameraMode;
  window.race = sailed;
  let frames = 0;
  let owed = 0;
  return (_timeS, elapsed) => {
    const isHeld = keys.has('held') && frames++ >= SETTLING;
    const dt = isHeld ? 0 : Math.min(elapsed, 0.25);
    for (owed += dt; owed >= 1 / 60; owed -= 1 / 60) sailed.step();
    feedPhone();
    world.frame(dt);
  };
};

/** A world on a canvas of its own, with the game's gestures. */
function takeOver(old: HTMLCanvasElement): World {
  const canvas = document.createElement('canvas');
  canvas.style.cssText = 'position: fixed; inset: 0; width: 100%; height: 100%; touch-action: none';
  old.before(canvas);
  const world = new World(canvas, labelContainer());
  window.world = world;
  const modes: CameraMode[] = ['chase', 'helm', 'top', 'free'];
  window.addEventListener('keydown', ({ key }) => {
    if (key !== 'c') return;
    world.cam.mode = modes[(modes.indexOf(world.cam.mode) + 1) % modes.length]!;
    world.cam.init = false;
  });
  canvas.addEventListener('pointermove', ({ buttons, movementX, movementY }) => {
    if (buttons) world.lookBy(movementX, movementY);
  });
  canvas.addEventListener('wheel', ({ deltaY }) => world.zoomBy(Math.exp(0.0012 * deltaY)));
  return world;
}
