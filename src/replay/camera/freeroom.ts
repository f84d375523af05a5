import { byId } from '#base/elements';
import { type Box, FreeRoom } from '#base/freeroom';
import { writeBarWidths } from '../chrome/barwidth';
import type { ReplayPage } from '../page';

/** The order in which pieces of the page look for their places: each keeps clear of those before it. */
export const PLACING = { player: 1, videoList: 2, compass: 3, words: 4 };

/** A boat with its name and the water around it needs so much, px; with less, panels fold. */
const LEAST = { width: 120, height: 240 };

/** In a lower free part, the help line would lie over the boat, px. */
const LEAST_FOR_HELP = 180;

/** Also pages without a replay have bars, and sheets beside them. */
export function openRoom(): FreeRoom {
  const room = new FreeRoom({ picture: byId('gl'), least: LEAST });
  const help = byId('help');
  room.divide(writeBarWidths);
  room.follow({
    order: PLACING.words,
    elements: () => [help],
    place(_boxes, free) {
      writeStyles(free);
      help.classList.toggle('crowded', free.bottom - free.top < LEAST_FOR_HELP);
    },
  });
  return room;
}

/** Tells the map and the boats' names where nothing covers the picture. `frame.ts` moves the picture itself there. */
export function followFreeRoom(page: ReplayPage): void {
  const { room, fleet, map2d } = page;
  const tell = () => {
    const { rect, picture } = room;
    fleet._obs = map2d.boxes = room.wordless();
    map2d.reserve = {
      left: rect.left - picture.left,
      top: rect.top - picture.top,
      right: picture.right - rect.right,
      bottom: picture.bottom - rect.bottom,
    };
    page.wake();
  };
  room.listen(tell);
  room.measure();
  tell();
}

/** For words that stand over the picture. */
function writeStyles({ left, top, right, bottom }: Readonly<Box>): void {
  const { style } = document.documentElement;
  const places = { left, top, width: right - left, height: bottom - top };
  for (const [name, px] of Object.entries(places)) style.setProperty(`--free-${name}`, `${Math.round(px)}px`);
}
