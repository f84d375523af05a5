import type { Camera, Object3D } from 'three';
import type { FleetBoat, FleetWind } from '#world/fleet/boats';

/** What the shell calls of components that may not be on the page, in the order in which they are made. */
export interface LaterParts {
  /** The north-up map, drawn in place of the 3D view. */
  map2d?: {
    /** Looks straight down. */
    readonly camera: Camera;
    readonly metresPerPixel: number;
    shift(x: number, y: number): void;
    update(dt: number): void;
    draw(t: number): void;
    /** Opens close to the viewer's boat. */
    zoomClose(): void;
  };
  photos?: { update(t: number, camera: Camera): void; pickTargets(): Object3D[] };
  histogram?: { readonly mode: 'fleet' | 'boat'; reload(): void; renderSegments(): void };
  boatList?: { readonly filter: string; tick(now: number, t: number): void; refilter(t: number): void };
  videos?: {
    update(t: number, camera: Camera, width: number, height: number, isMap: boolean): void;
    /** Keeps an open clip in step; it may set the clock. */
    tickPanel(now: number): void;
    pickTargets(): Object3D[];
  };
  /** What each boat was doing; read again while the session is live. */
  activity?: { reload(): void };
  compass?: { setBearing(degrees: number): void };
  settings?: { tickCut(): void };
  /** Marks, lines and rings. */
  extras?: { update(t: number, camera: Camera, width: number, height: number, isMap: boolean): void };
  /** Drawings on the water. */
  layers?: {
    tick(t: number, dt: number, wind: FleetWind | null): void;
    update3d(camera: Camera, width: number, height: number, metresPerPixel?: number): void;
  };
  /** Speed, wind and the dial. */
  instruments?: { update(boat: FleetBoat | undefined, wind: FleetWind | null, now: number): void };
  sound?: { update(t: number, wind: FleetWind | null, now: number): void };
}

/** What the page tells the components that its table made; each takes up what concerns it. */
export interface Component {
  /** The page's language changed. */
  relang?(): void;
  /** Another boat became the viewer's. */
  myBoatChanged?(): void;
  /** Boats are called something else now. */
  namesChanged?(): void;
  /** Boats joined, or other ones are hidden. */
  boatsChanged?(): void;
}
