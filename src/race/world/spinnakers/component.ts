import { DoubleSide, MathUtils, Mesh, MeshStandardMaterial } from 'three';
import { clamp, smooth } from '#base/numbers';
import type { BoatClass, BoatState } from '#race/sim/types';
import { glowByDay } from '#world/materials/clothglow';
import type { Piece, Stage } from '../piece';
import { spinnakerGeometry } from './cloth';

const { lerp } = MathUtils;

type Kite = Mesh<ReturnType<typeof spinnakerGeometry>, MeshStandardMaterial>;

/** Share of its colour that shines through the cloth. */
const GLOW = 0.45;
/** Metres in the boat's frame; shares are of the hoist, lengths of the hull. */
const KITE = {
  shownFrom: 0.02,
  /** It goes up as a streak and fills from then on. */
  fillsFrom: 0.3,
  foot: 1,
  luff: 8.3,
  width: { streak: 0.35, full: 1.95 },
  depth: { streak: 0.3, full: 1.9 },
  aside: 1,
  forwardL: 0.48,
  /** Share left of it while a gybe has it collapsed. */
  collapsed: 0.55,
  /** It takes so long to fill, to collapse and to change sides, seconds. */
  settlesS: 0.4,
};
/** In the water beside the boat. */
const DRAGGED = { scale: [2, 1.6, 2.4], aside: 2.2, height: 0.2, forwardL: 0.45, tilt: -1.1 } as const;

export function makeSpinnakers({ race, fleet }: Stage): Piece | null {
  if (!race.cls.spinnaker) return null;
  const cloth = spinnakerGeometry();
  const kites = new Map<string, Kite>();
  for (const { id, kind, color } of race.boats) {
    const boat = kind === 'rec' ? null : fleet.get(id);
    if (!boat) continue;
    const kite = new Mesh(cloth, kiteMaterial(color));
    kite.name = 'spinnaker';
    kite.visible = false;
    boat.att.add(kite);
    kites.set(id, kite);
  }
  return {
    frame({ boats, cls }, dt) {
      for (const { id, st } of boats) {
        const kite = kites.get(id);
        if (kite) poseKite(kite, st, cls, dt);
      }
    },
    dispose() {
      cloth.dispose();
      for (const kite of kites.values()) {
        kite.removeFromParent();
        kite.material.dispose();
      }
    },
  };
}

export function poseKite(
  kite: Pick<Kite, 'visible' | 'position' | 'scale' | 'rotation'>,
  { spinUp, shrimp, spinGybe, boomSide }: BoatState,
  { length }: Pick<BoatClass, 'length'>,
  dt: number,
): void {
  const follow = kite.visible ? 1 - Math.exp(-dt / KITE.settlesS) : 1;
  kite.visible = spinUp > KITE.shownFrom || shrimp > 0;
  if (!kite.visible) return;
  if (shrimp > 0) {
    kite.scale.set(...DRAGGED.scale);
    kite.position.set(boomSide * DRAGGED.aside, DRAGGED.height, DRAGGED.forwardL * length);
    kite.rotation.x = DRAGGED.tilt;
    return;
  }
  const filled = smooth(KITE.fillsFrom, 1, spinUp) * (spinGybe > 0 ? KITE.collapsed : 1);
  const out = clamp((spinUp - KITE.fillsFrom) / (1 - KITE.fillsFrom), 0, 1);
  const height = KITE.luff * spinUp;
  const { scale, position } = kite;
  scale.set(
    lerp(scale.x, KITE.width.streak + KITE.width.full * filled, follow),
    height / 2,
    lerp(scale.z, KITE.depth.streak + KITE.depth.full * filled, follow),
  );
  // It flies on the side away from the mainsail.
  const aside = lerp(position.x, boomSide * KITE.aside * out, follow);
  position.set(aside, KITE.foot + height / 2, KITE.forwardL * length);
  kite.rotation.x = 0;
}

function kiteMaterial(color: string): MeshStandardMaterial {
  const material = new MeshStandardMaterial({ color, emissive: color, side: DoubleSide, roughness: 1 });
  material.emissiveIntensity = GLOW;
  glowByDay(material);
  return material;
}
