/*
 * Builds the water's mesh: a flat disc of rings whose spacing widens outward, paired with a shader
 * material that reads the shared uniforms. The scene slides the disc along with the camera, so the
 * fine rings stay near the viewer.
 */
import { BufferAttribute, BufferGeometry, Mesh, ShaderMaterial } from 'three';
import { DRAW_ORDER } from './draworder';
import { glsl } from './glsl';
import { marksWater } from './onwater';
import { MOST_PATCHES, type SceneUniforms } from './uniforms';
import fragment from './water.frag.glsl?raw';
import vertex from './water.vert.glsl?raw';

/** The disc's rings: fine near the camera, coarse far out. Metres. */
const DISC = { firstStep: 2, growth: 1.09, segments: 96 };

/** The flat disc that the shader lifts into water. */
export function makeWater(uniforms: SceneUniforms, reach: number): Mesh {
  const material = new ShaderMaterial({
    name: 'water',
    uniforms,
    defines: { MOST_PATCHES },
    vertexShader: glsl(vertex),
    fragmentShader: glsl(fragment),
    dithering: true,
    ...marksWater,
  });
  const water = new Mesh(waterGeometry(reach), material);
  water.name = 'water';
  // Culling would go by the bounds of the flat disc, which know nothing of the heights the shader
  // adds.
  water.frustumCulled = false;
  water.renderOrder = DRAW_ORDER.water;
  return water;
}

/** Rings about the origin on y = 0, out to less than `reach` metres, facing up. */
export function waterGeometry(reach: number): BufferGeometry {
  const { firstStep, growth, segments } = DISC;
  const positions: number[] = [];
  const indices: number[] = [];
  // Radii run 0, 2, 4.18, 6.56 and so on. The first ring is 96 copies of the centre, so the
  // innermost band is indexed like the others.
  for (let radius = 0, step = firstStep; radius < reach; radius += step, step *= growth) {
    const first = positions.length / 3;
    for (let j = 0; j < segments; j++) {
      const angle = (j / segments) * 2 * Math.PI;
      positions.push(radius * Math.cos(angle), 0, radius * Math.sin(angle));
      if (first === 0) continue;
      // Wraps the last segment round to vertex 0, closing the ring.
      const next = (j + 1) % segments;
      const inner = first - segments;
      // This order runs counter-clockwise seen from above, which makes the upper side the front.
      indices.push(inner + j, inner + next, first + j);
      indices.push(inner + next, first + next, first + j);
    }
  }
  const geometry = new BufferGeometry();
  geometry.setAttribute('position', new BufferAttribute(new Float32Array(positions), 3));
  geometry.setIndex(indices);
  return geometry;
}
