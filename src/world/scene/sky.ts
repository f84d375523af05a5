/*
 * Builds the sky as a sphere seen from inside, so its back faces are the ones drawn. Depth is
 * neither tested nor written, which leaves its place behind everything to the draw order; the
 * scene moves it onto the camera at each render.
 */
import { BackSide, Mesh, ShaderMaterial, SphereGeometry } from 'three';
import { DRAW_ORDER } from './draworder';
import { glsl } from './glsl';
import fragment from './sky.frag.glsl?raw';
import vertex from './sky.vert.glsl?raw';
import type { SceneUniforms } from './uniforms';

/** The dome behind everything else. */
export function makeSky(uniforms: SceneUniforms, radius: number): Mesh {
  const material = new ShaderMaterial({
    name: 'sky',
    uniforms,
    vertexShader: glsl(vertex),
    fragmentShader: glsl(fragment),
    side: BackSide,
    depthTest: false,
    depthWrite: false,
    dithering: true,
  });
  const sky = new Mesh(new SphereGeometry(radius, 32, 16), material);
  sky.name = 'sky';
  sky.frustumCulled = false;
  sky.renderOrder = DRAW_ORDER.sky;
  return sky;
}
