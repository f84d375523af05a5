import type { BoatModel } from './classes';
import type { Point } from './point';

export interface RemoteBoat {
  id: string;
  sail: string;
  color: string;
  hull?: string;
}

/** One state of a remote boat; `flags` bits: 1 spinnaker up, 2 capsized, 4 over the line. */
export interface RemoteSample extends Point {
  t: number;
  hdg: number;
  heel: number;
  boom: number;
  v: number;
  leg: number;
  flags: number;
}

export interface RecordedPose extends Point {
  hdg: number | null;
  heel: number;
  pitch: number;
  sog: number;
}

export interface RecordedBoat {
  id: string;
  boatId: string;
  name: string;
  short: string;
  sail: string;
  model: BoatModel | 'buoy' | 'motorboat';
  color?: string;
  hull?: string;
  scenery: boolean;
  /** Its pose at a race time, nothing inside a gap of the recording. */
  pose: (t: number) => RecordedPose | null | undefined;
}
