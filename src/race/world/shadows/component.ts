import {
  InstancedBufferAttribute,
  InstancedBufferGeometry,
  Mesh,
  PlaneGeometry,
  ShaderMaterial,
} from 'three';
import { SHADOW_LEN, shadowAxis } from '#race/sim/physics';
import type { RaceBoat } from '#race/sim/types';
import { onlyOnWater } from '#world/scene/onwater';
import type { Piece, Stage } from '../piece';
import { isInSight } from '../poses/poses';
import fragment from './shadows.frag.glsl?raw';
import vertex from './shadows.vert.glsl?raw';

const DEG = Math.PI / 180;
const LAYER = 'shadow';
const MOST = 32;
/** The cone's shape, as in the simulation: hull lengths, and how it widens along its way. */
const CONE = { HULLS: SHADOW_LEN, WIDTH: 0.6, WIDENS: 0.25, MARGIN: 2 };
/** Its width changes along it, so it must not be two triangles. */
const CELLS = { across: 2, along: 6 };
/** Apparent wind (m/s) below which a boat spoils none, and from which it spoils most. */
const WIND = { least: 0.8, full: 3 };
/** Over the gusts, under all lines. */
const DRAW_ORDER = -3.5;

/** The wind that every boat spoils for those behind it. */
export function makeShadows({ race, view, wishes }: Stage): Piece {
  const cones = new InstancedBufferAttribute(new Float32Array(4 * MOST), 4);
  const plane = new PlaneGeometry(2, 1, CELLS.across, CELLS.along).rotateX(Math.PI / 2).translate(0, 0, 0.5);
  const geometry = new InstancedBufferGeometry();
  geometry.setIndex(plane.index).setAttribute('position', plane.getAttribute('position'));
  geometry.setAttribute('cone', cones);
  const uWaterY = { value: 0 };
  const material = new ShaderMaterial({
    ...onlyOnWater,
    name: 'shadows',
    depthTest: false,
    defines: numbers(CONE),
    vertexShader: vertex,
    fragmentShader: fragment,
    uniforms: { uHull: { value: race.cls.length }, uWaterY },
  });
  const shadows = new Mesh(geometry, material);
  shadows.name = 'shadows';
  shadows.frustumCulled = false;
  shadows.renderOrder = DRAW_ORDER;
  view.scene.add(shadows);

  return {
    frame({ boats, me }) {
      shadows.visible = wishes.layersOn.has(LAYER);
      if (!shadows.visible) return;
      let count = 0;
      for (const boat of boats) {
        if (count === MOST || !spoilsWind(boat)) continue;
        const { st } = boat;
        cones.setXYZW(count++, st.x, st.z, shadowAxis(st) * DEG, Math.min(1, st.aws / WIND.full));
      }
      geometry.instanceCount = count;
      cones.needsUpdate = true;
      uWaterY.value = view.swellAt(me.st.x, me.st.z);
    },
    dispose() {
      shadows.removeFromParent();
      geometry.dispose();
      material.dispose();
    },
  };
}

function spoilsWind(boat: RaceBoat): boolean {
  const { st, p, scenery } = boat;
  return isInSight(boat) && !scenery && p.finished === null && !(st.capsized > 0) && st.aws > WIND.least;
}

/** As a shader's constants they need their decimal points. */
function numbers(record: Record<string, number>): Record<string, string> {
  return Object.fromEntries(Object.entries(record).map(([name, value]) => [name, value.toFixed(3)]));
}
