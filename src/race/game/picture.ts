import type { World } from '#race/world/world';
import { byId } from './elements';
import type { Game } from './game';
import { pause } from './pause/pause';
import { COMPONENTS } from './table';

/** The device cannot draw in 3D. */
export class NoPicture extends Error {}

const loading = new WeakMap<Game, Promise<World>>();

/** Loads the 3D picture and all that a race is sailed with, once; after a failure the next call tries again. */
export function loadPicture(game: Game): Promise<World> {
  let world = loading.get(game);
  if (!world) {
    world = open(game);
    loading.set(game, world);
    world.catch(() => loading.delete(game));
  }
  return world;
}

async function open(game: Game): Promise<World> {
  const rows = Object.entries(COMPONENTS).map(([name, load], place) => ({ name, place, coming: load() }));
  for (const { coming } of rows) coming.catch(() => null);
  const { World } = await import('#race/world/world');
  const world = game.world ?? makeWorld(game, World);
  game.world = world;
  for (const { name, place, coming } of rows) {
    try {
      const component = (await coming)(game, world);
      if (component) game.components.add(name, place, component);
    } catch (error) {
      game.components.report(name, error);
    }
  }
  return world;
}

function makeWorld(game: Game, Maker: typeof World): World {
  const canvas = byId<HTMLCanvasElement>('gl');
  // The device took its picture away, as phones do: the race waits for it.
  canvas.addEventListener('webglcontextlost', () => pause(game));
  try {
    return new Maker(canvas, byId('labels'));
  } catch (error) {
    console.warn(error);
    throw new NoPicture();
  }
}
