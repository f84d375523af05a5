import { PhoneHud, PhoneOverlay, phoneDataFrom } from '#race/cockpit/phone';
import type { Race } from '#race/sim/race';
import type { World } from '#race/world/world';

declare global {
  interface Window {
    phone?: PhoneHud;
  }
}

/** Puts the phone on the player's boat, to be called before the world's `setRace`; key G or a tap on it shows it large.
 *  What it answers feeds it in each frame. */
export function bringPhone(world: World, race: Race): () => void {
  const phone = new PhoneHud();
  const overlay = new PhoneOverlay(document.body, phone);
  world.phoneHud = window.phone = phone;
  window.addEventListener('keydown', ({ key }) => {
    if (key !== 'g') return;
    if (overlay.isOpen) overlay.close();
    else overlay.open();
  });
  window.addEventListener('pointerdown', ({ clientX, clientY }) => {
    if (world.phonePick(clientX, clientY)) overlay.open();
  });
  return () => {
    const { t, me, cls, vmg } = race;
    const kind = t < 0 ? 'countdown' : me.p.finished ? 'finished' : 'racing';
    const told = { kind, msToGun: -1000 * t, raceMs: 1000 * t, ocs: me.p.ocs } as const;
    phone.set(phoneDataFrom(me.st, cls, vmg, { race: told, tS: t }));
  };
}
