/*
 * Makes the rooms and hooks them to the game's races, with a signal button and bar that show only
 * in a room's race.
 */
import './live.css';

import { byId } from '#base/elements';
import { t } from '#texts/strings';
import { chipBtn } from '../chrome/chips';
import type { Game } from '../game';
import { SIGNALS } from '../relayline/signals';
import { Rooms } from './rooms';

/** Joins live rooms to the game, and lets players signal to each other. */
export function makeRooms(game: Game): Rooms {
  const rooms = new Rooms(game);
  const [button, bar, top] = [byId('sigBtn'), byId('sigBar'), byId('top')];
  // The chips are made anew at each click, so their words follow the current language; what is
  // sent is the signal's index in `SIGNALS`.
  button.addEventListener('click', () => {
    bar.replaceChildren(
      ...SIGNALS.map((key, i) =>
        chipBtn(t(key), false, () => {
          rooms.signal(i);
          bar.hidden = true;
        }),
      ),
    );
    bar.hidden = !bar.hidden;
  });
  game.components.add('rooms', {
    raceLeft() {
      button.hidden = bar.hidden = true;
      top.classList.remove('live');
      rooms.raceLeft();
    },
    raceBegins() {
      const isRoom = game.voyage?.kind === 'room';
      button.hidden = !isRoom;
      top.classList.toggle('live', isRoom);
    },
  });
  return rooms;
}
