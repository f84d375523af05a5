import type { Race } from '#race/sim/race';
import type { BoatState, Ghost, WindSample } from '#race/sim/types';
import type { Fleet } from '#world/fleet/boats';
import type { ScreenBox } from '#world/fleet/types';
import type { View } from '#world/scene/scene';
import type { Telltales } from './telltales/telltales';

/** One thing that the picture of a race shows beside its boats: spray, telltales, marks' flags. It is made for one race
 *  and goes with it; see `pieces.ts` for the list of all. */
export interface Piece {
  /** Once a frame, with boats and camera in place and before the picture is drawn. `dt` is in seconds, 0 while the race
   *  is paused. The race may have gained boats since the fleet was built: those without a fleet boat are to be skipped. */
  frame(race: Race, dt: number): void;
  /** Takes off scene and page what the piece put there, and releases it. What hangs in the fleet's boats leaves the scene
   *  with them, but its geometries and materials are the piece's own to release. */
  dispose(): void;
}

/** Makes a piece, or nothing when this race has no use for one. What has to be loaded first joins later, unless the piece
 *  was disposed of meanwhile. */
export type MakePiece = (stage: Stage) => Piece | null;

/** One race as it is drawn, and all that its pieces share. */
export interface Stage {
  readonly view: View;
  readonly race: Race;
  readonly fleet: Fleet;
  readonly ghosts: readonly LabelledGhost[];
  /** Of the course marks drawn, in the course's order; those that are plain buoys are boats of the fleet by `markBoat`. */
  readonly markIds: readonly string[];
  /** Holds all that the page shows over the picture. */
  readonly labelsEl: HTMLElement;
  /** A phone's lighter scene. */
  readonly lite: boolean;
  /** To be read in every frame: the page changes it at any moment. */
  readonly wishes: Readonly<Wishes>;
  /** The wind at the player's boat in this frame. */
  readonly wind: Readonly<WindSample>;
  /** A piece that can do something for others writes it in here as it is made. */
  readonly services: Services;
}

/** What single pieces do for the page and for one another; nothing is there before its piece is. What the page calls also
 *  has a line in `World`. */
export interface Services {
  /** Has a boat's crew make a move. */
  crewAct?(id: string, kind: CrewMove): void;
  /** Throws a bailer's worth of water over a boat's side. */
  scoop?(st: BoatState): void;
  /** Lets a boat say something for so many ms. */
  bubble?(id: string, text: string, ms: number): void;
  /** A centreboard as it is drawn: 0 down … 1 up. */
  boardVis?(id: string): number;
  /** The player's latest move of the centreboard, a new record each time; `at` is the page's monotonic ms. */
  boardEvt?: { up: boolean; at: number };
  /** Where on the phone's screen a point of the page lies, from 0 to 1 rightward and up; null beside it. */
  phonePick?(clientX: number, clientY: number): { x: number; y: number } | null;
  /** The player's telltales, for the sail lens. */
  playerTells?(): Telltales | null;
}

export type CrewMove = 'pump' | 'bail' | 'roll' | 'board';

/** What the page asks of the picture. */
export interface Wishes {
  /** The picture's own clock, seconds; it stands while the race is paused. */
  timeS: number;
  cam: { mode: CameraMode };
  /** What covers the picture, for names to keep off, px. */
  covered: readonly ScreenBox[];
  /** Where the guide's pointer was drawn last, px; an empty box while there is none. */
  readonly pointer: ScreenBox;
  /** Ids of the water layers shown; "shadow" stands for the boats' dirty air. */
  layersOn: ReadonlySet<string>;
  /** How strongly to show where no boat can sail, 0 to 1. */
  showNoGo: number;
  phoneHud: PhoneScreen | null;
  phoneOn: boolean;
  /** What the robotic marks' labels say, and who hears of a tap on one. */
  autoLabel: string;
  onAutoMarkTap: ((markId: string) => void) | null;
}

export type CameraMode = 'chase' | 'helm' | 'top' | 'free';

/** The instrument screen that the phone on the boat shows. */
export interface PhoneScreen {
  readonly canvas: HTMLCanvasElement;
  readonly data: unknown;
  /** Grows with every new picture. */
  readonly version: number;
  due(nowMs: number): boolean;
  draw(data: unknown, nowMs: number): void;
}

export interface LabelledGhost {
  g: Ghost;
  label: string;
}

/** The fleet's boat that stands for a course mark. */
export function markBoat(markId: string): string {
  return `mark-${markId}`;
}

/** The fleet's boat that shows a ghost of the race's list. */
export function ghostBoat(index: number): string {
  return `ghost${index}`;
}
