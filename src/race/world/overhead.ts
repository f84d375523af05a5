import { Vector3 } from 'three';
import type { View } from '#world/scene/scene';

const scratchPoint = new Vector3();

/** Puts a scene point into CSS px of the picture; false behind the camera or further out than `edge`, where the picture's
 *  own edge is 1. */
export function onPicture(
  { camera, size }: View,
  point: Vector3,
  edge: number,
  result: { x: number; y: number },
): boolean {
  const { x, y, z } = scratchPoint.copy(point).project(camera);
  result.x = ((x + 1) / 2) * size.width;
  result.y = ((1 - y) / 2) * size.height;
  return z < 1 && Math.abs(x) <= edge && Math.abs(y) <= edge;
}

/** An element of the page whose foot stands on a point of the picture. It is written to only when something changed. */
export class Standing {
  private place = '';
  private isShown = false;

  constructor(readonly element: HTMLElement) {
    element.hidden = true;
  }

  standAt(x: number, y: number): void {
    const place = `translate(${x.toFixed(1)}px, ${y.toFixed(1)}px) translate(-50%, -100%)`;
    if (place !== this.place) this.element.style.transform = this.place = place;
    this.show(true);
  }

  show(isShown: boolean): void {
    if (isShown === this.isShown) return;
    this.isShown = isShown;
    this.element.hidden = !isShown;
  }
}
