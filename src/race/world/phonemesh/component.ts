import { Vector3 } from 'three';
import type { ModelKey } from '#session/types';
import { canvasPoint, nearestAt } from '#views/seats/picking';
import type { Piece, Stage } from '../piece';
import { makePhoneMesh } from './mesh';

/** Where a boat carries its phone, metres in the boat's frame: clear of mast and boom for whoever sits to windward. */
interface Mount {
  at: [x: number, y: number, z: number];
  /** Back from upright, radians. */
  lean: number;
  /** Against a true phone's size: it is to be read from the helm. */
  size: number;
}

const MOUNTS: Partial<Record<ModelKey, Mount>> = {
  optimist: { at: [0, 0.46, 0.36], lean: -0.4, size: 1.6 },
  ilca: { at: [0, 0.62, 0.3], lean: -0.25, size: 2.1 },
  keelboat: { at: [0, 1.5, -0.3], lean: -0.15, size: 2.6 },
};
const ELSEWHERE: Mount = { at: [0, 0.8, 0.8], lean: -0.3, size: 1.6 };

const scratchEye = new Vector3();

/** The phone on the player's boat, seen from the helm. */
export function makePhone({ wishes, fleet, race, lite, view, services }: Stage): Piece | null {
  const boat = fleet.get(race.me.id);
  if (!wishes.phoneHud || !boat) return null;
  const phone = makePhoneMesh(wishes.phoneHud, { lite });
  const { at, lean, size } = MOUNTS[race.cls.model] ?? ELSEWHERE;
  phone.position.set(...at);
  phone.rotation.set(lean, Math.PI, 0, 'YXZ');
  phone.scale.setScalar(size);
  phone.visible = false;
  boat.att.add(phone);

  services.phonePick = (clientX, clientY) => {
    if (!phone.visible) return null;
    const canvas = view.renderer.domElement;
    const hit = nearestAt(view.camera, canvas, canvasPoint(canvas, clientX, clientY), [phone]);
    if (!hit) return null;
    return hit.object === phone.userData.screen && hit.uv ? { x: hit.uv.x, y: hit.uv.y } : { x: 0.5, y: 0.5 };
  };

  return {
    frame() {
      phone.visible = wishes.cam.mode === 'helm' && wishes.phoneOn !== false;
      if (!phone.visible) return;
      // The phone turns on its mount to face the helmsman, whichever side he sits on.
      const { x, z } = boat.att.worldToLocal(scratchEye.copy(view.camera.position)).sub(phone.position);
      phone.rotation.y = Math.atan2(x, z);
      phone.userData.update(performance.now());
    },
    dispose() {
      phone.removeFromParent();
      phone.userData.dispose();
    },
  };
}
