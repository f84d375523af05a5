import type { World } from '#race/world/world';
import type { SheetRow } from './chrome/sheets';
import type { Component } from './component';
import { drawFirst } from './first/sheet';
import type { Game } from './game';
import { drawPause } from './pause/sheet';

/** Builds a component, with the 3D picture at hand. */
// biome-ignore lint/suspicious/noConfusingVoidType: a component that need not hear of anything answers nothing.
export type Make = (game: Game, world: World) => Component | void;

/** All that a race is sailed with, in the order of making; within one moment of the frame, and when something is
 *  offered to them, they act in this order, too. Loaded with the 3D picture while the first screen stands. A new one is
 *  a folder and a row. */
export const COMPONENTS: Readonly<Record<string, () => Promise<Make>>> = {
  survey: () => import('./survey/component').then((m) => m.makeSurvey),
  lesson: () => import('./lesson/component').then((m) => m.makeLesson),
  // Before the controls, which deal with some of what it counts.
  penalties: () => import('./messages/penalties').then((m) => m.makePenalties),
  card: () => import('./card/component').then((m) => m.makeCard),
  sounds: () => import('./sounds/component').then((m) => m.makeSounds),
  raceui: () => import('./raceui/component').then((m) => m.makeRaceUI),
  controls: () => import('./controls/component').then((m) => m.makeControls),
  guide: () => import('./hud/guide').then((m) => m.makeGuideArrow),
  instruments: () => import('./hud/instruments').then((m) => m.makeInstruments),
  clock: () => import('./hud/clock').then((m) => m.makeClock),
  hints: () => import('./hud/hints').then((m) => m.makeHints),
  positions: () => import('./hud/positions').then((m) => m.makePositions),
  region: () => import('./hud/region').then((m) => m.makeRegion),
  lens: () => import('./hud/lens').then((m) => m.makeLens),
  practice: () => import('./practice/component').then((m) => m.makePractice),
  results: () => import('./results/component').then((m) => m.makeResults),
  messages: () => import('./messages/component').then((m) => m.makeMessages),
  calls: () => import('./messages/calls').then((m) => m.makeCalls),
  recorded: () => import('./recorded/component').then((m) => m.makeRecorded),
  timeline: () => import('./sessiontimeline/component').then((m) => m.makeSessionTimeline),
  boats: () => import('./sessionboats/component').then((m) => m.makeSessionBoats),
  settings: () => import('./settings/component').then((m) => m.makeSettings),
};

/** The sheets over the picture, in their page elements. Those that must open whatever happens come with the page, the others
 *  are loaded when they are first needed: `() => import(…).then((m) => m.drawMenu)`. */
export const SHEETS = {
  first: { sheet: 'menu', card: 'menuCard', load: () => drawFirst },
  menu: { sheet: 'menu', card: 'menuCard', load: () => import('./menu/sheet').then((m) => m.drawMenu) },
  results: {
    sheet: 'results',
    card: 'resCard',
    load: () => import('./results/sheet').then((m) => m.drawResults),
  },
  sessions: {
    sheet: 'sessSheet',
    card: 'sessCard',
    load: () => import('./sessions/picker').then((m) => m.drawSessions),
  },
  setup: {
    sheet: 'sessSheet',
    card: 'sessCard',
    load: () => import('./sessions/setup').then((m) => m.drawSetup),
  },
  rooms: {
    sheet: 'liveSheet',
    card: 'liveCard',
    load: () => import('./live/sheet').then((m) => m.drawRooms),
  },
  comparison: {
    sheet: 'results',
    card: 'resCard',
    load: () => import('./recorded/comparisonsheet').then((m) => m.drawComparisonSheet),
  },
  pause: { sheet: 'pause', card: 'pauseCard', load: () => drawPause },
} satisfies Record<string, SheetRow>;

export type SheetName = keyof typeof SHEETS;
