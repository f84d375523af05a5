import { type Intersection, type Object3D, type PerspectiveCamera, Raycaster, Vector2 } from 'three';

const raycaster = new Raycaster();
const scratchPoint = new Vector2();

/** Where a canvas has a point of the page, px. */
export function canvasPoint(canvas: HTMLCanvasElement, x: number, y: number): { x: number; y: number } {
  const { left, top } = canvas.getBoundingClientRect();
  return { x: x - left, y: y - top };
}

/** The nearest of the objects that a camera sees at a point of its canvas. */
export function nearestAt(
  camera: PerspectiveCamera,
  { clientWidth, clientHeight }: HTMLCanvasElement,
  { x, y }: { x: number; y: number },
  objects: Object3D[] = [],
): Intersection | null {
  scratchPoint.set((2 * x) / clientWidth - 1, 1 - (2 * y) / clientHeight);
  camera.updateMatrixWorld();
  raycaster.setFromCamera(scratchPoint, camera);
  return raycaster.intersectObjects(objects)[0] ?? null;
}

export function boatIdOf(hit: Intersection | null): string | null {
  return hit?.object.userData.boatId ?? null;
}
