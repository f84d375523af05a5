import { type BufferGeometry, Mesh, ShaderMaterial, type Vector3 } from 'three';
import { glsl } from '#world/scene/glsl';
import { onlyOnWater } from '#world/scene/onwater';
import type { View } from '#world/scene/scene';
import fragment from './rings.frag.glsl?raw';
import vertex from './rings.vert.glsl?raw';

/** Metres. */
export const RINGS_M = [25, 50, 100] as const;
const OPACITY = 0.75;

/** Rings round a boat, painted on the very surface that the water is drawn with: whatever its waves do, and however
 *  coarse it is far from the camera, they neither float nor drown. */
export class Rings {
  private readonly mesh: Mesh<BufferGeometry, ShaderMaterial>;

  constructor({ scene, uniforms: { uTime, uDown, uSwell } }: View) {
    const water = scene.getObjectByName('water') as Mesh;
    const material = new ShaderMaterial({
      ...onlyOnWater,
      name: 'rings',
      vertexShader: glsl(vertex),
      fragmentShader: radii() + fragment,
      defines: { RINGS: RINGS_M.length, OPACITY },
      uniforms: { uTime, uDown, uSwell, uCentre: { value: null } },
      // It lies exactly on the water's surface: without an offset, rounding would let water through.
      polygonOffset: true,
      polygonOffsetFactor: -1,
      polygonOffsetUnits: -4,
    });
    this.mesh = new Mesh(water.geometry, material);
    this.mesh.name = 'rings';
    this.mesh.frustumCulled = false;
    this.mesh.renderOrder = 2;
    // The water follows the camera.
    water.add(this.mesh);
  }

  /** Round a place that may go on moving; null for none. */
  showAround(centre: Vector3 | null): void {
    this.mesh.visible = centre !== null;
    if (centre) this.mesh.material.uniforms.uCentre!.value = centre;
  }

  dispose(): void {
    this.mesh.removeFromParent();
    this.mesh.material.dispose();
  }
}

function radii(): string {
  const values = RINGS_M.map((metres) => metres.toFixed(1)).join(', ');
  return `const float RADII[RINGS] = float[](${values});\n`;
}
