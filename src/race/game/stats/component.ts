import type { RaceResult } from '#race/sim/types';
import type { Component } from '../component';
import type { Game } from '../game';
import { Stats } from './stats';

declare module '../game' {
  interface Game {
    /** The visitor statistics; `stats` is about frames. */
    vstats?: Stats;
  }
}

/** Counts the visit and what is sailed. Made with the game itself, so that visitors without a 3D picture count, too. */
export function makeStats(game: Game): Component {
  const { address, prefs, friend, isFirstVisit } = game;
  const stats = new Stats({
    token: () => (game.account?.signed ? game.account.token : ''),
    fps: () => game.stats.fps,
  });
  game.vstats = stats;
  stats.visit({
    venue: address.keys.get('venue'),
    cls: address.keys.get('boat'),
    room: address.room !== '',
    ghost: friend !== null,
    app: address.app,
    first: isFirstVisit,
  });
  stats.prefs(prefs);
  /** The first screen and the menu are one sheet. */
  let isMenuUp = false;
  const isRoom = () => game.voyage?.kind === 'room';
  /** Ends the record of the race, if it is still open. */
  function end(): void {
    const { race, voyage } = game;
    const result = race?.result;
    if (!result || !('place' in result)) stats.raceAbandon();
    else if (voyage?.kind === 'recorded') stats.raceEnd('finished');
    else stats.raceEnd('finished', finishOf(result), result.place !== null);
  }

  /** A live race whose line is lost can't tell the player's place any more. */
  function finishOf(result: RaceResult) {
    const { voyage, rooms } = game;
    const official = isRoom() ? Boolean(rooms?.race?.official?.sv) : undefined;
    const { time, ...place } = numbersOf(result);
    return { time, official, ...(!voyage?.isCutOff && place) };
  }

  return {
    prefsSaved: () => stats.prefs(prefs),
    sheetShown(name) {
      if (name === 'results') end();
      if (name === 'menu' && !isMenuUp) stats.ev('picker', { what: 'menu' });
      isMenuUp = name === 'menu' || name === 'first';
    },
    raceLeft() {
      isMenuUp = false;
      end();
      // Whoever leaves before the place is known has none.
      stats.tellEnd();
    },
    raceBegins(race) {
      const { mode, assist, options } = race;
      stats.raceStart(race, {
        mode: isRoom() ? 'live' : mode === 'race' ? 'daily' : mode,
        venue: options.venue,
        assist,
        level: options.level,
      });
    },
    raceEvent({ kind, mine }, { result }) {
      if (kind === 'placed') stats.tellEnd(finishOf(result as RaceResult));
      // A live race's record ends with its results: the relay tells whether the finish counts a little after it.
      if (kind === 'finished' && mine && !isRoom()) end();
      return false;
    },
  };
}

const MOST_BOATS = 30;
const LONGEST_RACE_TENTHS = 72_000;

function numbersOf({ place, n, time }: RaceResult) {
  return {
    place: place === null ? undefined : Math.min(MOST_BOATS, place),
    n: Math.min(MOST_BOATS, n),
    time: Math.min(LONGEST_RACE_TENTHS, Math.round(10 * time)),
  };
}
