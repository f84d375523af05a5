/*
 * Draws all rings as one set of points, each with its own position and opacity in a buffer. The
 * caller gives every mark a fixed index, and calls `place` and `fade` with it each frame; both
 * only write to the buffers and flag them for upload.
 */
import {
  BufferAttribute,
  BufferGeometry,
  CanvasTexture,
  DynamicDrawUsage,
  Points,
  PointsMaterial,
  type Scene,
  SRGBColorSpace,
} from 'three';
import { clamp } from '#base/numbers';

/** CSS px on the picture, whatever the distance; its texture has some more. */
const SIZE = 16;
const TEXTURE = { size: 64, radius: 22 };
/**
 * Drawn in this order: the narrower orange covers the middle of the white, leaving a white edge of
 * 1.5 texture px on both sides.
 */
const STROKES = [
  { color: '#fff', width: 7 },
  { color: '#ff7a1a', width: 4 },
] as const;
/** No ring nearer than `from` metres; then it fades in, by 1 over `over` metres, up to `opacity`. */
const SHOWN = { from: 60, over: 80, opacity: 0.75 };
const EASE = 4;
const ABOVE_WATER = 0.6;
const DRAW_ORDER = 6;

/** A ring of a few px round every mark too far off to be seen. */
export class MarkRings {
  private readonly points: Points<BufferGeometry, PointsMaterial>;
  private readonly positions: BufferAttribute;
  private readonly colors: BufferAttribute;

  constructor(scene: Scene, count: number) {
    this.positions = new BufferAttribute(new Float32Array(3 * count), 3).setUsage(DynamicDrawUsage);
    // Four numbers per point, since three.js takes opacity from vertex colours only when they have
    // a fourth. It starts at 0, so rings fade in rather than pop up.
    this.colors = new BufferAttribute(new Float32Array(4 * count).fill(1), 4).setUsage(DynamicDrawUsage);
    for (let i = 0; i < count; i++) this.colors.setW(i, 0);
    const geometry = new BufferGeometry();
    geometry.setAttribute('position', this.positions).setAttribute('color', this.colors);
    const material = new PointsMaterial({
      map: ringTexture(),
      size: SIZE,
      sizeAttenuation: false,
      vertexColors: true,
      transparent: true,
      depthTest: false,
      depthWrite: false,
      fog: false,
    });
    this.points = new Points(geometry, material);
    this.points.name = 'mark rings';
    // The points move, but three.js would cull them by a bounding sphere that it computes once.
    this.points.frustumCulled = false;
    this.points.renderOrder = DRAW_ORDER;
    scene.add(this.points);
  }

  place(index: number, x: number, waterY: number, z: number): void {
    this.positions.setXYZ(index, x, waterY + ABOVE_WATER, z);
    this.positions.needsUpdate = true;
  }

  /** `distance` is in metres from the camera. */
  fade(index: number, distance: number, dt: number): void {
    // At 100 m this gives (100 - 60) / 80 = 0.5; from 120 m on it stays at 0.75, and nearer than
    // 60 m it is 0.
    const wanted = clamp((distance - SHOWN.from) / SHOWN.over, 0, SHOWN.opacity);
    const opacity = this.colors.getW(index);
    // Closes a share of the gap: 20% in a frame of 0.05 s. Without the `min`, a frame longer than
    // 0.25 s would overshoot.
    this.colors.setW(index, opacity + (wanted - opacity) * Math.min(1, EASE * dt));
    this.colors.needsUpdate = true;
  }

  dispose(): void {
    const { geometry, material } = this.points;
    this.points.removeFromParent();
    geometry.dispose();
    // Disposing of a material does not free its texture.
    material.map?.dispose();
    material.dispose();
  }
}

function ringTexture(): CanvasTexture {
  const canvas = document.createElement('canvas');
  canvas.width = canvas.height = TEXTURE.size;
  const pen = canvas.getContext('2d')!;
  // Stroking does not clear the path, so one arc serves both strokes.
  pen.arc(TEXTURE.size / 2, TEXTURE.size / 2, TEXTURE.radius, 0, 2 * Math.PI);
  for (const { color, width } of STROKES) {
    pen.strokeStyle = color;
    pen.lineWidth = width;
    pen.stroke();
  }
  const texture = new CanvasTexture(canvas);
  texture.colorSpace = SRGBColorSpace;
  return texture;
}
