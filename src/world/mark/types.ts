import type { Group, Mesh, Vector3 } from 'three';

export interface SensorData {
  /** Where the sound crosses the gap, in the sensor's frame. */
  transducers: Vector3[];
  statusLight: Mesh;
  gapY: number;
}

export interface MarkData {
  /** Holds every part; a place to hang more on. */
  body: Group;
  flag: Mesh;
  /** The flag's vertices at rest, x y z by turns. */
  flagBase: Float32Array;
  sensor: Group;
  /** Each spins about its own z axis. */
  props: Group[];
}

export type MarkModel = Group & { userData: MarkData };
