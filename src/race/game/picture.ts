import { byId } from '#base/elements';
import { tryAgain, WHILE_WAITING } from '#base/tryagain';
import type { World } from '#race/world/world';
import type { Game } from './game';
import { pause } from './pause/pause';
import { NoStart } from './start/nostart';

let loading: Promise<World> | null = null;

/** Loads the 3D picture and all that a race is sailed with, once; after a failure the next call tries again. */
export function loadPicture(game: Game): Promise<World> {
  loading ??= open(game).catch((error) => {
    loading = null;
    throw error;
  });
  return loading;
}

async function open(game: Game): Promise<World> {
  const scripts = () => Promise.all([import('#race/world/world'), import('./table')]);
  const [{ World }, { COMPONENTS }] = await tryAgain(scripts, WHILE_WAITING);
  const world = makeWorld(game, World);
  game.world = world;
  for (const [name, make] of Object.entries(COMPONENTS)) {
    try {
      const component = make(game, world);
      if (component) game.components.add(name, component);
    } catch (error) {
      game.components.report(name, error);
    }
  }
  return world;
}

function makeWorld(game: Game, Maker: typeof World): World {
  const canvas = byId<HTMLCanvasElement>('gl');
  try {
    const world = new Maker(canvas, byId('labels'));
    canvas.addEventListener('webglcontextlost', () => pause(game));
    // While the picture is lost, the pause sheet doesn't let the player go on.
    for (const change of ['webglcontextlost', 'webglcontextrestored'])
      canvas.addEventListener(change, () => game.paused && game.sheets.redraw());
    return world;
  } catch (error) {
    console.warn(error);
    throw new NoStart('noPicture');
  }
}
