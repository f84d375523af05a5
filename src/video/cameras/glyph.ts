import {
  BoxGeometry,
  type Camera,
  type Color,
  CylinderGeometry,
  Group,
  Mesh,
  MeshBasicMaterial,
  type Object3D,
  SphereGeometry,
  TorusGeometry,
} from 'three';
import { mergeGeometries } from 'three/addons/utils/BufferGeometryUtils.js';
import { hypot } from '#base/numbers';
import type { PlayableClip } from '../types';
import type { ActiveCamera } from './active';

/** Of the camera above the water, metres. */
const HEIGHT = 1.6;
/** From farther away than this it is drawn larger, so that it can be seen and tapped, metres. */
const TRUE_UNTIL = 55;
/** Nearer than this it would hide what it films, metres. */
const LEAST_DISTANCE = 4;
const TAP_RADIUS = 1.4;
/** Its label's foot above its middle. */
const LABEL_UP = 0.9;
const DEG = Math.PI / 180;

/** Metres; the lens looks along +z. */
const shapes = {
  body: mergeGeometries([
    new BoxGeometry(0.55, 0.38, 0.5),
    new CylinderGeometry(0.15, 0.2, 0.32, 14).rotateX(Math.PI / 2).translate(0, 0, 0.38),
  ]),
  trim: mergeGeometries([
    new TorusGeometry(0.2, 0.045, 6, 18).translate(0, 0, 0.55),
    // From behind, too, it has to stand out.
    new BoxGeometry(0.67, 0.5, 0.12).translate(0, 0, -0.15),
  ]),
  pole: new CylinderGeometry(0.025, 0.025, HEIGHT, 4).translate(0, HEIGHT / 2, 0),
  tap: new SphereGeometry(TAP_RADIUS, 8, 6),
};
const dark = new MeshBasicMaterial({ color: '#0b2530' });
const pale = new MeshBasicMaterial({ color: '#fff', transparent: true, opacity: 0.55 });

/** A small camera on a pole, standing where a clip is filmed and looking where it looks. */
export class CameraGlyph {
  readonly group = new Group();
  /** What a tap has to hit. It is never drawn. */
  readonly target: Object3D;
  clip: PlayableClip | null = null;
  /** Where its label's foot belongs, metres above the water. */
  labelHeight = 0;
  /** From the eye, metres. */
  distance = 0;
  private readonly camera = new Group();
  private readonly pole = new Mesh(shapes.pole, pale);
  private readonly trim = new Mesh(shapes.trim, new MeshBasicMaterial());

  constructor() {
    const tap = new Mesh(shapes.tap);
    tap.visible = false;
    this.target = tap;
    this.camera.rotation.order = 'YXZ';
    this.camera.position.y = HEIGHT;
    this.camera.add(new Mesh(shapes.body, dark), this.trim, tap);
    this.group.add(this.camera, this.pole);
  }

  place({ clip, x, z, az, el, roll }: ActiveCamera, color: Color, eye: Camera): void {
    const { group, camera, pole, trim } = this;
    const distance = hypot(eye.position.x - x, eye.position.y - HEIGHT, eye.position.z - z);
    const scale = Math.max(1, distance / TRUE_UNTIL);
    this.clip = clip;
    this.distance = distance;
    group.visible = distance > LEAST_DISTANCE;
    group.position.set(x, 0, z);
    camera.rotation.set(-el * DEG, Math.PI - az * DEG, roll * DEG);
    camera.scale.setScalar(scale);
    pole.scale.set(scale, 1, scale);
    trim.material.color.copy(color);
    this.labelHeight = HEIGHT + LABEL_UP * scale;
  }

  hide(): void {
    this.clip = null;
    this.group.visible = false;
  }
}
