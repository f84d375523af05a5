/*
 * Builds the wind box in the top bar's element and feeds it the boats and the wind at each show.
 */
import { byId } from '#base/elements';
import type { Component } from '../component';
import type { ReplayPage } from '../page';
import { WindBox } from './windbox';

declare module '../page' {
  interface ReplayPage {
    windBox: WindBox;
  }
}

/** The watched boat's speed and the wind, in the top bar. */
export function makeWindBox(page: ReplayPage): Component {
  const { fleet, cameras } = page;
  const el = byId('hud');
  const box = new WindBox({
    el,
    units: () => page.units,
    onBoat: () => page.boatSheet?.toggleCard(page.my.id),
  });
  // makeWindSheet takes its button from here, so it must run later.
  page.windBox = box;
  el.hidden = false;
  return {
    relang: () => box.relang(),
    // relang also lifts the box's write delay, so new units appear at the next update.
    unitsChanged: () => box.relang(),
    show({ now, wind }) {
      const mine = fleet.get(page.my.id);
      box.update((cameras.boatId && fleet.get(cameras.boatId)) || mine, mine, wind, now);
    },
  };
}
