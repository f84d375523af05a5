import type { Point } from './point';

/** A robotic mark: a buoy that motors to its station and holds it against wind and water. */
export interface AutoMark extends Point {
  id: string;
  station: Point;
  launch: Point;
  seed: number;
  /** When it sets off. */
  t0: number;
  vx: number;
  vz: number;
  speed: number;
  hdg: number;
  /** How hard its thrusters work, 0…1. */
  thrust: number;
  state: 'idle' | 'moving' | 'holding';
  moving: boolean;
  /** Its light is lit. */
  blink: boolean;
  t?: number;
  /** While it holds its station: the thrusters are bringing it back. */
  hot: boolean;
  cruise: number;
  /** Phase of its flashes. */
  ph: number;
  /** Phases and frequencies of the waves that push it about. */
  wa: number[];
  wf: number[];
  /** It is on its way to a new station, during the race. */
  relay?: boolean;
}
