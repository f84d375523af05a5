import type { World } from '#race/world/world';
import type { Component } from './component';
import { drawFirst } from './first/sheet';
import type { Game } from './game';
import { drawPause } from './pause/sheet';
import type { SheetRow } from './sheets';

/** Builds a component, with the 3D picture at hand. */
// biome-ignore lint/suspicious/noConfusingVoidType: a component that need not hear of anything answers nothing.
export type Make = (game: Game, world: World) => Component | void;

/** All that a race is sailed with, in the order of making; within one moment of the frame, and when something is
 *  offered to them, they act in this order, too. Loaded with the 3D picture while the first screen stands. A new one is
 *  a folder and a row. */
export const COMPONENTS: Readonly<Record<string, () => Promise<Make>>> = {
  lesson: () => import('./lesson/component').then((m) => m.makeLesson),
  card: () => import('./card/component').then((m) => m.makeCard),
  sounds: () => import('./sounds/component').then((m) => m.makeSounds),
  raceui: () => import('./raceui/component').then((m) => m.makeRaceUI),
  controls: () => import('./controls/component').then((m) => m.makeControls),
};

/** The sheets over the picture, in their page elements. Those that must open whatever happens come with the page, the others
 *  are loaded when they are first needed: `() => import(…).then((m) => m.drawMenu)`. */
export const SHEETS = {
  first: { sheet: 'menu', card: 'menuCard', load: () => drawFirst },
  pause: { sheet: 'pause', card: 'pauseCard', load: () => drawPause },
} satisfies Record<string, SheetRow>;

export type SheetName = keyof typeof SHEETS;
