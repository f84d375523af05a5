/** A scene direction or point as [x, z]. */
export type Pair = [x: number, z: number];

export interface Point {
  x: number;
  z: number;
}
