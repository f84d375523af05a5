import type { Point } from './point';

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
  /** Holding, its thrusters correct the position. */
  hot: boolean;
  cruise: number;
  ph: number;
  wa: number[];
  wf: number[];
  relay?: boolean;
}
