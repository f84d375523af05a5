import { Components } from '#base/components';
import { byId } from '#base/elements';
import { Input, installTouchGuard } from '#race/cockpit/input';
import { GhostStore } from '#race/sim/ghost';
import { codeOk } from '#race/wire/rooms';
import { t } from '#texts/strings';
import { makeAccount } from './account';
import { act } from './actions';
import { readAddress } from './address';
import { LoadScreen } from './chrome/loadscreen';
import { makeSay, makeToast } from './chrome/notes';
import { Sheets } from './chrome/sheets';
import { makeSound, soundFromStart } from './chrome/soundbutton';
import type { Component } from './component';
import { startLoop } from './frame';
import type { Game } from './game';
import { firstLang, speak } from './language';
import { withRooms } from './liverooms/open';
import { loadPicture } from './picture';
import { loadPrefs, storePrefs } from './prefs';
import { sail, toMenu, toSheet } from './sail';
import { openSession } from './sessionpicker/open';
import { SHEETS } from './sheettable';
import { readFriend } from './start/friend';
import { makeStats } from './stats/component';
import { VenueList } from './venues';

const GHOSTS_KEY = 'ventrellorace.ghosts.v2';

/** The game, from its address to the first screen. */
async function open(): Promise<void> {
  installTouchGuard();
  const game = newGame();
  window.__race = game;
  if (game.address.app) {
    document.body.classList.add('app');
    if (game.prefs.sound) soundFromStart(game.sound);
  }
  startLoop(game);
  // All at once, as each takes its seconds on a slow line; the smallest first.
  const texts = speak(game, firstLang(game.address.keys, game.prefs));
  const places = game.venues.read();
  if (game.address.go || game.address.session) loadPicture(game).catch(() => {});
  await texts;
  game.loadScreen.show(t('loading'));
  await places;
  await begin(game);
  const { room } = game.address;
  if (!codeOk(room)) return;
  game.savePrefs();
  await withRooms(game, (rooms) => rooms.join(room));
}

/** What the player finds first, by the address and by whether anybody was here before. */
async function begin(game: Game): Promise<void> {
  const { session, at } = game.address;
  if (session) {
    game.savePrefs();
    return game.openSession(session, at);
  }
  if (game.address.go) return game.sail();
  const isNew = game.isFirstVisit && !game.friend && !game.address.room;
  await game.sheets.show(isNew ? 'first' : 'menu');
  game.loadScreen.hide();
  // Read meanwhile, so that the race is near when the player asks for it.
  loadPicture(game).catch((error) => console.warn('picture', error));
}

function newGame(): Game {
  const address = readAddress(location.search);
  const { prefs, isFirstVisit } = loadPrefs(address.keys);
  const components = new Components<Component>('game');
  const savePrefs = () => {
    storePrefs(prefs);
    components.tell('prefsSaved');
  };
  const elements = {
    touch: byId('touch'),
    steerPad: byId('steerPad'),
    sheetPad: byId('sheetPad'),
    hikeBtn: byId('hikeBtn'),
  };
  const game: Game = {
    address,
    prefs,
    savePrefs,
    isFirstVisit,
    friend: readFriend(location.hash, prefs),
    lang: 'en',
    venues: new VenueList(() => {
      // Other sheets may hold what somebody types just now.
      if (game.sheets.open === 'menu' || game.sheets.open === 'first') game.sheets.redraw();
    }),
    ghosts: new GhostStore(storage(), GHOSTS_KEY),
    components,
    sheets: new Sheets(() => game, SHEETS),
    loadScreen: new LoadScreen(byId('status')),
    input: new Input(elements, (action) => game.act(action)),
    sound: makeSound(byId('soundBtn'), prefs, savePrefs),
    say: makeSay(byId('msg')),
    toast: makeToast(byId('toast')),
    world: null,
    voyage: null,
    race: null,
    running: false,
    paused: false,
    act: (action) => act(game, action),
    sail: (voyage) => sail(game, voyage),
    sailAgain: () => sail(game, game.voyage?.again?.()),
    toMenu: () => toMenu(game),
    toSheet: (name) => toSheet(game, name),
    openSession: (id, at) => openSession(game, id, at),
    stats: { fps: 0, frames: 0, ms: [] },
  };
  // Statistics come first: they hear of every event, and later components count through them.
  components.add('stats', makeStats(game));
  if (!address.app) components.add('account', makeAccount(game));
  return game;
}

/** Where the browser forbids storage, even reading `localStorage` throws. */
function storage(): Storage | null {
  try {
    return localStorage;
  } catch {
    return null;
  }
}

declare global {
  interface Window {
    /** For the console and for tests. */
    __race: Game;
  }
}

open().catch((error) => {
  console.error(error);
  new LoadScreen(byId('status')).fail(t('loadFail'));
});
