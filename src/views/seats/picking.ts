import { type Intersection, type Object3D, type PerspectiveCamera, Raycaster, Vector2 } from 'three';

const raycaster = new Raycaster();
const scratchPoint = new Vector2();
const hits: Intersection[] = [];

/** Where a canvas has a point of the page, px. */
export function canvasPoint(canvas: HTMLCanvasElement, x: number, y: number): { x: number; y: number } {
  const { left, top } = canvas.getBoundingClientRect();
  return { x: x - left, y: y - top };
}

/** The nearest of the objects seen at a point of the canvas, and how far away it is. */
export function nearestAt(
  camera: PerspectiveCamera,
  { clientWidth, clientHeight }: HTMLCanvasElement,
  { x, y }: { x: number; y: number },
  objects: Object3D[],
): { object: Object3D; distance: number } | null {
  scratchPoint.set((2 * x) / clientWidth - 1, 1 - (2 * y) / clientHeight);
  camera.updateMatrixWorld();
  raycaster.setFromCamera(scratchPoint, camera);
  hits.length = 0;
  return raycaster.intersectObjects(objects, true, hits)[0] ?? null;
}
