import type { SheetRow } from './chrome/sheets';
import { drawFirst } from './menu/first';
import { drawMenu } from './menu/sheet';
import { drawPause } from './pause/sheet';

/** The sheets over the picture, in their page elements. Those that must open whatever happens come with the page, the
 *  others are loaded when they are first needed: `() => import(…).then((m) => m.drawMenu)`. */
export const SHEETS = {
  first: { sheet: 'menu', card: 'menuCard', load: () => drawFirst },
  menu: { sheet: 'menu', card: 'menuCard', load: () => drawMenu },
  results: {
    sheet: 'results',
    card: 'resCard',
    load: () => import('./results/sheet').then((m) => m.drawResults),
  },
  sessions: {
    sheet: 'sessSheet',
    card: 'sessCard',
    load: () => import('./sessionpicker/picker').then((m) => m.drawSessions),
  },
  setup: {
    sheet: 'sessSheet',
    card: 'sessCard',
    load: () => import('./sessionpicker/setup').then((m) => m.drawSetup),
  },
  rooms: {
    sheet: 'liveSheet',
    card: 'liveCard',
    load: () => import('./liverooms/sheet').then((m) => m.drawRooms),
  },
  comparison: {
    sheet: 'results',
    card: 'resCard',
    load: () => import('./sessionrun/comparisonsheet').then((m) => m.drawComparisonSheet),
  },
  pause: { sheet: 'pause', card: 'pauseCard', load: () => drawPause },
} satisfies Record<string, SheetRow>;

export type SheetName = keyof typeof SHEETS;
