import type { Action } from '#race/cockpit/input';
import type { Race } from '#race/sim/race';
import type { RaceEvent } from '#race/sim/types';
import type { SheetName } from './sheettable';

/** One frame's own values. */
export interface Frame {
  /** The page's monotonic clock, ms. */
  now: number;
  /** Since the last frame, seconds; cut short after a pause. */
  dt: number;
}

/** What a part of the game may take part in. Each one takes up what concerns it; what it needs to know stands on the
 *  `Game` already when it is told. */
export interface Component extends FrameSteps {
  /** The game speaks another language now. */
  relang?(): void;
  /** The player's choices were stored. */
  prefsSaved?(): void;
  /** The player trims and hikes now, or no longer does: `race.assist`. */
  assistChanged?(race: Race): void;

  /** The race on the screen is over for good: another one is asked for, or the menu. */
  raceLeft?(): void;
  /** The next race was made; its picture comes next. */
  raceMade?(race: Race): void;
  /** The race's screen stands, and its first frame comes next. */
  raceBegins?(race: Race): void;
  /** The same race is back at the start of its sequence. */
  raceReset?(race: Race): void;

  /** Something happened in the race. True when it is dealt with: the components after this one don't hear of it. */
  raceEvent?(event: RaceEvent, race: Race): boolean;
  /** A key or button was pressed. True when it is dealt with. While no race goes on, only "enter" and "pause" come. */
  action?(action: Action): boolean;
  /** A press on the picture, in page px. True when it hit something: the helm does not get it. */
  picturePressed?(x: number, y: number): boolean;
  /** A sheet was opened; it may have been open already. */
  sheetShown?(name: SheetName): void;
  /** Fills its rows into the settings, which the menu and the pause sheet show. */
  settings?(card: HTMLElement): void;
}

/** What a component does in the frames of a race, in this order. */
interface FrameSteps {
  /** The race went on: before its picture is drawn, and not while it is paused. */
  sail?(race: Race, frame: Frame): void;
  /** The picture was drawn; also while paused. Few writes, as this is every frame. */
  show?(race: Race, frame: Frame): void;
  /** Some eleven times a second: texts and whatever else can be read. Also while paused. */
  write?(race: Race, frame: Frame): void;
  /** Four times a second, also while paused. */
  tick?(race: Race, frame: Frame): void;
}
