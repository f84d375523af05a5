/*
 * Builds a button per seat once, then keeps texts and pressed states in step with the cameras. A
 * click only sets the seat on `cameras`; the pressed state follows when `cameras.onChange` calls
 * `show`.
 */
import { SEATS } from '#views/seats';
import { byId } from '../chrome/elements';
import type { Component } from '../laterparts';
import type { ReplayPage } from '../page';

/** One button for each place to watch from. */
export function makeSeatBar(page: ReplayPage): Component {
  const bar = byId('seats');
  const { cameras } = page;

  const buttons = SEATS.map((seat) => {
    const button = document.createElement('button');
    button.type = 'button';
    button.dataset.seat = seat.id;
    const icon = document.createElement('i');
    icon.textContent = seat.icon;
    icon.ariaHidden = 'true';
    const label = document.createElement('span');
    button.append(icon, label);
    button.addEventListener('click', () => cameras.set(seat.id));
    return { seat, button, label };
  });
  bar.replaceChildren(...buttons.map(({ button }) => button));

  // Reads the labels anew on each call, so it can serve as `relang` too.
  function show(): void {
    for (const { seat, button, label } of buttons) {
      label.textContent = seat.label;
      button.ariaPressed = String(seat.id === cameras.seat);
    }
  }

  cameras.onChange = show;
  // The labels are still empty up to here, so this runs before the bar is uncovered.
  show();
  bar.hidden = false;
  return { relang: show };
}
