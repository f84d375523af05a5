import { byId } from '#base/elements';
import type { World } from '#race/world/world';
import type { Game } from './game';
import { pause } from './pause/pause';
import { NoStart } from './start/nostart';
import { COMPONENTS } from './table';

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
  const names = Object.keys(COMPONENTS);
  const [{ World }, ...makes] = await Promise.all([
    import('#race/world/world'),
    ...Object.values(COMPONENTS).map((load) => load()),
  ]);
  const world = makeWorld(game, World);
  game.world = world;
  makes.forEach((make, i) => {
    try {
      const component = make(game, world);
      if (component) game.components.add(names[i]!, component);
    } catch (error) {
      game.components.report(names[i]!, error);
    }
  });
  return world;
}

function makeWorld(game: Game, Maker: typeof World): World {
  const canvas = byId<HTMLCanvasElement>('gl');
  try {
    const world = new Maker(canvas, byId('labels'));
    canvas.addEventListener('webglcontextlost', () => pause(game));
    // The pause sheet may now let the player go on.
    canvas.addEventListener('webglcontextrestored', () => game.paused && game.sheets.redraw());
    return world;
  } catch (error) {
    console.warn(error);
    throw new NoStart('noPicture');
  }
}
