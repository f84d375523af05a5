/*
 * Fills the bar with the buttons of the current mode: the seats in the 3D view, follow and fit on
 * the map. A press goes to the cameras or the map, and their `onChange` then rewrites the pressed
 * states. A change of mode, language, boat or names builds the buttons anew, which is why the one
 * click listener sits on the bar.
 */
import { byId } from '#base/elements';
import { t } from '#texts/lang';
import { SEATS, type SeatId } from '#views/seats';
import type { Component } from '../component';
import type { ReplayPage } from '../page';

/** Places to watch from on the water; on the map, what it shows. */
export function makeSeatBar(page: ReplayPage): Component {
  const bar = byId('seats');
  // Taken once, so both must be on the page before this runs.
  const { cameras, map2d } = page;

  function build(): void {
    const buttons =
      page.mode === '2d'
        ? [
            button('follow', '', '◎', t('Follow {name}', { name: page.my.name })),
            button('fit', '', '⤢', t('All boats')),
          ]
        : SEATS.map(({ id, icon, label }) => button('seat', id, icon, label));
    bar.replaceChildren(...buttons);
    mark();
  }

  /** The pressed button keeps the focus: only its state is written. */
  function mark(): void {
    for (const made of bar.querySelectorAll<HTMLElement>('[data-seat], [data-follow]')) {
      const { seat } = made.dataset;
      // The follow button carries no `seat` and shows the map's state instead.
      made.ariaPressed = String(seat ? seat === cameras.seat : map2d.follow);
    }
  }

  bar.addEventListener('click', ({ target }) => {
    const pressed = (target as Element).closest('button');
    if (!pressed) return;
    const { seat, follow, fit } = pressed.dataset;
    if (seat) cameras.set(seat as SeatId);
    // `button` gives `follow` and `fit` an empty string, which is falsy, so only a comparison with
    // undefined finds them.
    if (follow !== undefined) map2d.setFollow(!map2d.follow);
    if (fit !== undefined) {
      map2d.follow = false;
      map2d.fit();
    }
  });
  cameras.onChange = mark;
  map2d.onChange = mark;
  build();
  bar.hidden = false;
  return { relang: build, modeChanged: build, myBoatChanged: build, namesChanged: build };
}

/**
 * `kind` names the data attribute by which the bar knows the button: 'seat' with 'helm' gives
 * `data-seat="helm"`.
 */
function button(kind: string, id: string, icon: string, label: string): HTMLElement {
  const made = document.createElement('button');
  made.type = 'button';
  made.dataset[kind] = id;
  const picture = document.createElement('i');
  picture.textContent = icon;
  picture.ariaHidden = 'true';
  const text = document.createElement('span');
  text.textContent = label;
  made.append(picture, text);
  return made;
}
