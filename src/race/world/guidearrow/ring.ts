import { DoubleSide, Mesh, MeshBasicMaterial, RingGeometry } from 'three';
import { onlyOnWater } from '#world/scene/onwater';

const COLOUR = '#ffd23f';
const INNER = 0.72;
const SEGMENTS = 40;
/** Over the other things painted on the water. */
const DRAW_ORDER = 4;
/** Hull lengths, and metres at least. */
const SIZE = { hulls: 0.8, least: 1.4 };

/** A pulsing ring round the spot to sail to. */
export class GuideRing extends Mesh<RingGeometry, MeshBasicMaterial> {
  constructor() {
    super(
      new RingGeometry(INNER, 1, SEGMENTS).rotateX(-Math.PI / 2),
      new MeshBasicMaterial({
        color: COLOUR,
        ...onlyOnWater,
        // Waves don't cut it.
        depthTest: false,
        side: DoubleSide,
        fog: false,
      }),
    );
    this.name = 'guide-ring';
    this.renderOrder = DRAW_ORDER;
    this.frustumCulled = false;
    this.visible = false;
  }

  /** On water of height `y`, for a hull of that length; `pulse` is from 0 to 1. */
  show(x: number, y: number, z: number, length: number, pulse: number): void {
    this.visible = true;
    this.position.set(x, y, z);
    this.scale.setScalar(Math.max(SIZE.least, SIZE.hulls * length) * (0.9 + 0.2 * pulse));
    this.material.opacity = 0.5 + 0.45 * pulse;
  }

  override dispose(): void {
    this.removeFromParent();
    this.geometry.dispose();
    this.material.dispose();
  }
}
