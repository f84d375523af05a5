/*
 * Builds one floating photo from two flat meshes, a cream frame and the picture, in a group that
 * the caller adds to the scene. `place` must run each frame: it derives position, turn, size and
 * opacity afresh from the boat, the camera and the time. The texture is borrowed from a cache, and
 * `live` marks it as in use from construction until `dispose`.
 */
import {
  type Camera,
  DoubleSide,
  Group,
  Mesh,
  MeshBasicMaterial,
  PlaneGeometry,
  type Texture,
  Vector3,
} from 'three';
import type { FleetBoat } from '#world/fleet/boats';
import type { Photo } from './moments';
import type { PhotoTexture } from './textures';

/** Metres, and shares of the boat's length. Photos turn with the boat's heading, but do not rock with its heel. */
const PLACE = {
  apart: 2.1,
  apartOfLength: 0.25,
  up: 1.4,
  upOfLength: 0.25,
  step: 0.15,
  ahead: 4.5,
  aheadOfLength: 1.2,
  lowest: 1,
};
/**
 * `unseen` is the share of full size at zero opacity: a photo grows as it fades in.
 */
const SIZE = { height: 1.9, frame: 0.12, ofLength: 0.08, unseen: 0.85 };
/** Metres or a share, and wall ms. */
const BOB = { by: 0.08, ms: 1100 };
const BREATHE = { by: 0.06, ms: 900 };
const CREAM = 0xfff6e4;
const FRAME_OPACITY = 0.95;
const LEAST_SEEN = 0.01;
/** Over everything else that can be seen through: no sail hides a photo. */
const ORDER = { frame: 5, photo: 6 };

/**
 * Shared by every panel and sized through each mesh's scale, so `dispose` leaves it alone.
 */
const plane = new PlaneGeometry(1, 1);
const scratchPlace = new Vector3();
const scratchCamera = new Vector3();

/** One photo in its frame, floating before the bow. */
export class Panel {
  readonly group = new Group();
  readonly targets: readonly Mesh[];
  private readonly frame = overAll(ORDER.frame);
  private readonly picture: Mesh<PlaneGeometry, MeshBasicMaterial>;

  constructor(
    readonly photo: Photo,
    readonly entry: PhotoTexture,
  ) {
    this.frame.material.color.set(CREAM);
    this.picture = overAll(ORDER.photo, entry.texture);
    this.picture.material.side = DoubleSide;
    this.picture.position.z = 0.01;
    this.targets = [this.frame, this.picture];
    // `Photos.photoOf` reads this back from the mesh that was tapped.
    for (const target of this.targets) target.userData['photo'] = photo;
    this.group.add(...this.targets);
    entry.live = true;
  }

  /** Stands `index` of `count` from starboard to port, turned to the camera. `now` is wall ms. */
  place(boat: FleetBoat, index: number, count: number, opacity: number, now: number, camera: Camera): void {
    const { group, frame, picture, photo, entry } = this;
    const { root, length } = boat;
    group.visible = opacity >= LEAST_SEEN;
    frame.material.opacity = opacity * FRAME_OPACITY;
    picture.material.opacity = opacity;

    // Centred on the boat's middle line: with a length of 4, three photos stand 3.1 apart, at
    // -3.1, 0 and 3.1.
    const across = (index - (count - 1) / 2) * (PLACE.apart + PLACE.apartOfLength * length);
    const up = PLACE.up + PLACE.upOfLength * length + PLACE.step * index;
    scratchPlace.set(across, up, PLACE.ahead + PLACE.aheadOfLength * length);
    scratchPlace.applyQuaternion(root.quaternion).add(root.position);
    group.position.copy(scratchPlace);
    // The floor applies before the bob, so a photo can still dip to 0.92. The time taken shifts
    // the phase, so that photos need not bob in step.
    group.position.y =
      Math.max(PLACE.lowest, scratchPlace.y) + BOB.by * Math.sin(now / BOB.ms + (photo.t % 7));

    scratchCamera.setFromMatrixPosition(camera.matrixWorld).sub(group.position);
    // Turns about the vertical axis alone, so the photo stays upright however high the camera is.
    group.rotation.y = Math.atan2(scratchCamera.x, scratchCamera.z);

    const breath = 1 + BREATHE.by * Math.sin(now / BREATHE.ms + (photo.t % (2 * Math.PI)));
    const grown = SIZE.unseen + (1 - SIZE.unseen) * opacity;
    group.scale.setScalar(grown * breath * (1 + SIZE.ofLength * length));
    // Worked out every frame because `aspect` changes once the picture has loaded: the guess of
    // 0.75 gives a width of 1.425.
    const width = SIZE.height * entry.aspect;
    picture.scale.set(width, SIZE.height, 1);
    frame.scale.set(width + SIZE.frame, SIZE.height + SIZE.frame, 1);
  }

  dispose(): void {
    this.group.removeFromParent();
    this.frame.material.dispose();
    this.picture.material.dispose();
    // The texture itself stays in the cache, which may drop it from now on.
    this.entry.live = false;
  }
}

function overAll(order: number, map: Texture | null = null): Mesh<PlaneGeometry, MeshBasicMaterial> {
  const material = new MeshBasicMaterial({
    map,
    transparent: true,
    fog: false,
    depthTest: false,
    depthWrite: false,
  });
  const mesh = new Mesh(plane, material);
  // Without depth testing, this order is what puts the picture over its frame.
  mesh.renderOrder = order;
  return mesh;
}
