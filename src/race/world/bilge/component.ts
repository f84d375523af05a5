import { CustomBlending, Mesh, MeshStandardMaterial } from 'three';
import type { BoatState } from '#race/sim/types';
import { DRAW_ORDER } from '#world/scene/draworder';
import type { Piece, Stage } from '../piece';
import { bilgeGeometry, WATER, widthAt } from './surface';

const DEG = Math.PI / 180;
/** Less water than this is none to see. */
const LEAST = 0.03;
/** Share of the boat's heel that the water does not follow. */
const LEVEL = 0.8;

/** The water in boats that take some aboard. */
export function makeBilge({ race, fleet }: Stage): Piece | null {
  if (!race.cls.water) return null;
  const geometry = bilgeGeometry();
  // What is in a hull must be drawn with the solid things, before the hull's lid.
  const material = new MeshStandardMaterial({
    color: 0x2c86b8,
    roughness: 0.15,
    opacity: 0.55,
    blending: CustomBlending,
  });
  const sheets = new Map<string, Mesh>();
  for (const { id, kind } of race.boats) {
    const boat = kind === 'rec' ? null : fleet.get(id);
    if (!boat) continue;
    const sheet = new Mesh(geometry, material);
    sheet.name = 'bilge';
    sheet.renderOrder = DRAW_ORDER.hullLid - 1;
    boat.att.add(sheet);
    fleet.pool.take(sheet);
    sheets.set(id, sheet);
  }
  return {
    frame({ boats }) {
      for (const { id, st } of boats) {
        const sheet = sheets.get(id);
        if (sheet) poseBilge(sheet, st);
      }
    },
    dispose() {
      for (const sheet of sheets.values()) {
        fleet.pool.release(sheet);
        sheet.removeFromParent();
      }
      geometry.dispose();
      material.dispose();
    },
  };
}

export function poseBilge(
  sheet: Pick<Mesh, 'visible' | 'position' | 'rotation' | 'scale'>,
  { water, heel, capsized }: Pick<BoatState, 'water' | 'heel' | 'capsized'>,
): void {
  sheet.visible = water > LEAST && !(capsized > 0);
  if (!sheet.visible) return;
  const height = WATER.low + (WATER.high - WATER.low) * water;
  const half = widthAt(height);
  // What would stand above the gunwale has run out.
  const most = Math.atan2(WATER.rail - height, half);
  const tilt = LEVEL * heel * DEG;
  sheet.rotation.z = -Math.sign(tilt) * Math.min(Math.abs(tilt), most);
  sheet.position.y = height;
  sheet.scale.x = half;
}
