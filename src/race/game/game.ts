import type { Components } from '#base/components';
import type { Action, Input } from '#race/cockpit/input';
import type { GhostStore } from '#race/sim/ghost';
import type { Race } from '#race/sim/race';
import type { Ghost } from '#race/sim/types';
import type { World } from '#race/world/world';
import type { Sound } from '#sound/sound';
import type { LangId } from '#texts/languages';
import type { Address } from './address';
import type { LoadScreen } from './chrome/loadscreen';
import type { Say, Toast } from './chrome/notes';
import type { Sheets } from './chrome/sheets';
import type { Component } from './component';
import type { GamePrefs } from './prefs';
import type { SheetName } from './sheettable';
import type { VenueList } from './venues';
import type { Voyage } from './voyage';

/** What the game's components share; one for the page's life. A component that others call adds its own member here,
 *  where it is made. */
export interface Game {
  /** What the page's address asks for. */
  readonly address: Address;
  /** The player's choices: change a field, then call `savePrefs`. */
  readonly prefs: GamePrefs;
  savePrefs(): void;
  /** Nobody has been here before, on this device. */
  readonly isFirstVisit: boolean;
  /** In use now. */
  lang: LangId;
  readonly venues: VenueList;
  /** The ghost that a friend's link brought; it decides the course, too. */
  readonly friend: Ghost | null;
  readonly ghosts: GhostStore;

  readonly components: Components<Component>;
  /** The first screen, the menu, the results: one of them is open at a time. */
  readonly sheets: Sheets;
  readonly loadScreen: LoadScreen;
  readonly input: Input;
  readonly sound: Sound;
  /** Null until it is loaded; components made with it are given it. */
  world: World | null;

  /** What is sailed, or was sailed last; null before the first race. */
  voyage: Voyage | null;
  race: Race | null;
  /** A race screen is up and live. */
  running: boolean;
  /** The pause sheet is open. */
  paused: boolean;
  /** What a key or button of that name does, wherever the player is. */
  act(action: Action): void;
  /** Starts a voyage, or without one a new race as the player has chosen it. Never fails: the player is told. */
  sail(voyage?: Voyage): Promise<void>;
  /** Sails the same once more: the menu's choices, or the same recorded session. */
  sailAgain(): Promise<void>;
  /** Ends what is sailed and opens the menu. */
  toMenu(): void;
  /** The same with another sheet that the next sail is chosen on. */
  toSheet(name: SheetName): void;
  /** Opens a recorded session for the player to choose how to sail it; `at`: the moment to start from, epoch ms. Never
   *  fails: the player is told. */
  openSession(id: string, at?: number | null): Promise<void>;

  /** The big message in the middle of the picture. */
  readonly say: Say;
  /** The small line above the controls. */
  readonly toast: Toast;
  readonly stats: FrameStats;
}

/** How the frame loop is doing, over its last two seconds. */
export interface FrameStats {
  fps: number;
  frames: number;
  /** The last frames' durations. */
  ms: number[];
}
