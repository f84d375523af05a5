import {
  CylinderGeometry,
  Group,
  Mesh,
  MeshBasicMaterial,
  type PerspectiveCamera,
  SphereGeometry,
} from 'three';
import { makeMark, releaseMark } from '#world/mark/buoy3d';
import { withSkyFill } from '#world/materials/skyfill';
import type { ScenePoint } from '../types';
import { metresPerPixel } from './scale';

const ORANGE = 0xff8a1f;
/** Larger than life, so that it is seen from over the course. */
const MARK_SCALE = 1.4;
/** On the picture in px, but never less than so many metres. */
const HEIGHT = { px: 70, metres: 5 };
const POLE = { px: 1.6, metres: 0.05, alpha: 0.85, sides: 6 };
const CAP = { px: 7, metres: 0.35 };

/** Shows from any distance where a course mark lies. */
export class Beacon extends Group {
  private readonly mark = makeMark(1, { lite: true });
  private readonly pole: Mesh;
  private readonly cap: Mesh;

  constructor() {
    super();
    this.name = 'tv-beacon';
    const { alpha, sides } = POLE;
    const color = { color: ORANGE, fog: false };
    const pole = new CylinderGeometry(1, 1, 1, sides).translate(0, 0.5, 0);
    this.pole = new Mesh(pole, new MeshBasicMaterial({ ...color, transparent: true, opacity: alpha }));
    this.cap = new Mesh(new SphereGeometry(1, 12, 8), new MeshBasicMaterial(color));
    this.mark.scale.setScalar(MARK_SCALE);
    this.mark.traverse((part) => {
      if (part instanceof Mesh) withSkyFill(part.material);
    });
    this.add(this.mark, this.pole, this.cap);
  }

  place([x, z]: ScenePoint, waterY: number, camera: PerspectiveCamera, pictureHeight: number): void {
    const pixel = metresPerPixel(camera, x, z, pictureHeight);
    const height = beaconHeight(pixel);
    const radius = Math.max(POLE.metres, POLE.px * pixel);
    this.position.set(x, waterY, z);
    this.pole.scale.set(radius, height, radius);
    this.cap.position.y = height;
    this.cap.scale.setScalar(capRadius(pixel));
  }

  override dispose(): void {
    releaseMark(this.mark);
    for (const { geometry, material } of [this.pole, this.cap]) {
      geometry.dispose();
      (material as MeshBasicMaterial).dispose();
    }
  }
}

/** Metres from the water to over its cap, where a pixel is so many metres. */
export function beaconTop(pixel: number): number {
  return beaconHeight(pixel) + capRadius(pixel);
}

function beaconHeight(pixel: number): number {
  return Math.max(HEIGHT.metres, HEIGHT.px * pixel);
}

function capRadius(pixel: number): number {
  return Math.max(CAP.metres, CAP.px * pixel);
}
