import { BufferAttribute, BufferGeometry, DoubleSide, Mesh, MeshBasicMaterial } from 'three';
import { onlyOnWater } from '#world/scene/onwater';
import type { Piece, Stage } from '../piece';

const DEG = Math.PI / 180;
const SEGMENTS = 24;
const RIM = SEGMENTS + 1;
/** It pales toward the rim. */
const COLOR = { rgb: [1, 0.25, 0.22], alpha: 0.5 } as const;
/** Metres, and hull lengths. */
const RADIUS = { least: 9, lengths: 4.5 };
const EASE_S = 0.25;
const LEAST_SHOWN = 0.02;
/** Over the gusts and the boats' dirty air. */
const DRAW_ORDER = 1;

/** The sector ahead of the player's boat in which no boat can sail, red on the water. */
export function makeNoGo({ race, view, wishes }: Stage): Piece {
  const { noGo, length } = race.cls;
  const material = new MeshBasicMaterial({
    ...onlyOnWater,
    depthTest: false,
    vertexColors: true,
    side: DoubleSide,
  });
  const fan = new Mesh(fanGeometry(noGo * DEG), material);
  fan.name = 'nogo';
  fan.frustumCulled = false;
  fan.renderOrder = DRAW_ORDER;
  fan.scale.setScalar(Math.max(RADIUS.least, RADIUS.lengths * length));
  view.scene.add(fan);
  let strength = 0;

  return {
    frame({ me: { st } }, dt) {
      // From the helm it would lie all about the bow.
      const wanted = wishes.cam.mode === 'helm' ? 0 : wishes.showNoGo;
      strength += (wanted - strength) * (1 - Math.exp(-dt / EASE_S));
      fan.visible = strength > LEAST_SHOWN;
      if (!fan.visible) return;
      material.opacity = strength;
      fan.position.set(st.x, view.swellAt(st.x, st.z), st.z);
      fan.rotation.y = -st.twd * DEG;
    },
    dispose() {
      fan.removeFromParent();
      fan.geometry.dispose();
      material.dispose();
    },
  };
}

/** Of radius 1, lying flat, its middle toward north. */
function fanGeometry(half: number): BufferGeometry {
  const positions = new BufferAttribute(new Float32Array(3 * (RIM + 1)), 3);
  const colors = new BufferAttribute(new Float32Array(4 * (RIM + 1)), 4);
  const [r, g, b] = COLOR.rgb;
  colors.setXYZW(0, r, g, b, COLOR.alpha);
  const indices: number[] = [];
  for (let i = 0; i <= SEGMENTS; i++) {
    const angle = half * ((2 * i) / SEGMENTS - 1);
    positions.setXYZ(i + 1, Math.sin(angle), 0, -Math.cos(angle));
    colors.setXYZW(i + 1, r, g, b, 0);
    if (i < SEGMENTS) indices.push(0, i + 1, i + 2);
  }
  const geometry = new BufferGeometry().setAttribute('position', positions).setAttribute('color', colors);
  geometry.setIndex(indices);
  return geometry;
}
