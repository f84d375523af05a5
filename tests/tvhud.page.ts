/*
 * Mounts the HUD on `#root` and answers its questions from one changeable `world`. The functions
 * read `world` at each call, so a test changes its fields and never mounts again; a picked boat
 * comes back through `world.picked`. `openTv` hangs on `window` because tests call it from outside
 * the script.
 */
import type { RaceBoard } from '#broadcast/board';
import { mountHud } from '#broadcast/hud';
import type { TvPage } from '#broadcast/tvs';
import type { CastController, FrameInfo, MeasuredTack } from '#broadcast/types';

/** What a test lets the TV page and its picture say. */
const world = {
  now: 1_000_000,
  board: null as RaceBoard | null,
  training: false,
  forced: false,
  frame: null as FrameInfo | null,
  tacks: [] as MeasuredTack[],
  speeds: {} as Record<string, number>,
  picked: '',
};

function openTv() {
  const tvs: TvPage = {
    SID: 's',
    UTOK: '',
    now: () => world.now,
    replay: () => true,
    board: () => world.board,
    training: () => world.training,
    colorOfId: () => '#ff0000',
    colorOf: () => '#ff0000',
    disp: () => null,
    sog: (id) => world.speeds[id],
    cog: () => null,
    heel: () => null,
    view3d: () => world.frame !== null,
    forceResults: () => world.forced,
    onPickBoat: (id) => {
      world.picked = id;
    },
  };
  const hud = mountHud(document.getElementById('root')!, tvs);
  const director = {
    mode: 'auto',
    // A getter, since a plain value would keep the shot from the moment of mounting.
    get shot() {
      return world.frame?.shot;
    },
  };
  const cast = { frameInfo: () => world.frame, tacks: () => world.tacks, director };
  // The cast hides what is absent from the type checker, so a HUD that reads more fails only when
  // it runs.
  hud.attach(cast as unknown as CastController);
  return { world, tvs, hud };
}

declare global {
  interface Window {
    openTv: typeof openTv;
    tv: ReturnType<typeof openTv>;
  }
}

window.openTv = openTv;
