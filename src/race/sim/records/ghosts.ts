import type { Point } from './point';
import type { BoatState } from './sailing';

export interface GhostMeta {
  venue: string;
  cls: string;
  seed: number;
  /** 0 the quick race, else its laps. */
  laps: number | 'session';
}

interface GhostTrack {
  x: number[];
  z: number[];
  h: number[];
  heel: number[];
  boom: number[];
}

export interface Ghost extends GhostMeta, GhostTrack {
  /** Samples per second. */
  rate: number;
  t0: number;
  finish: number | null;
  /** The wind text that came with a friend's ghost. */
  wind?: string | null;
}

export interface GhostRecorder extends GhostTrack {
  meta: GhostMeta;
  t0: number | null;
  push: (t: number, st: Pick<BoatState, 'x' | 'z' | 'hdg' | 'heel' | 'boom'>) => void;
}

export interface GhostPose extends Point {
  hdg: number;
  heel: number;
  boom: number;
  ended: boolean;
}
