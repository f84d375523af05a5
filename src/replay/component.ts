import type { Camera, Object3D } from 'three';
import type { WindReading } from '#session/types';

/** One frame's own values, shared by its steps. */
export interface Frame {
  /** Wall ms. */
  now: number;
  /** Wall seconds since the last frame, as far as they count. */
  dt: number;
  /** The picture's size, CSS px. */
  width: number;
  height: number;
  wind: WindReading | null;
  /** The seat's camera, or the map's. */
  camera: Camera;
  isMap: boolean;
}

/** The moments at which a part of the page can act; it has a function for each that concerns it. When that is called,
 *  the `ReplayPage` already shows what has changed. */
export interface Component extends FrameSteps {
  /** The page's language or its time display changed. */
  relang?(): void;
  /** Another boat became the viewer's. */
  myBoatChanged?(): void;
  /** Boats are called something else now. */
  namesChanged?(): void;
  /** Boats joined, or other ones are hidden. */
  boatsChanged?(): void;
  /** From the 3D view to the map, or back. */
  modeChanged?(): void;
  unitsChanged?(): void;
  /** What each boat was doing arrived, or was read again. */
  activityCame?(): void;
  /** The session went on the water, or came ashore. */
  liveChanged?(): void;
  /** Another viewer signed in, or may do other things now. */
  rightsChanged?(): void;
  /** Sailing begins or ends elsewhere now: what was read of the session holds no more. */
  cutsChanged?(): void;
  /** A live session's minute is over: what is read of it can be read again. */
  minutePassed?(): void;

  /** The viewer picked a boat, perhaps the one already followed. */
  boatPicked?(id: string): void;
  /** The viewer asked for all about a boat. */
  boatOpened?(id: string): void;
  /** What else there is to show of a boat on its card, in elements that their maker keeps up to date. */
  cardRows?(id: string): Element[];
  /** The viewer asked for the list of sessions. */
  sessionsAsked?(): void;
  /** What else than boats can be tapped in the 3D picture. */
  pickTargets?(): Object3D[];
  /** Answers whether the tapped object was one of its own, and is dealt with. */
  pickObject?(object: Object3D): boolean;
  /** The words for one of its marks on the timeline. */
  markLabel?(id: string, isWhistle: boolean): string;
}

/** What a component does in every frame, in this order; `frame.ts` says what the page does between. */
export interface FrameSteps {
  /** Puts the clock right, before anything is placed by it. */
  keepTime?(frame: Frame): void;
  /** Places what stands in the picture: boats and camera are in place. */
  draw?(frame: Frame): void;
  /** Writes its own panel. */
  show?(frame: Frame): void;
  /** Draws over the finished picture. */
  over?(frame: Frame): void;
  /** Once a second. */
  tick?(frame: Frame): void;
}
