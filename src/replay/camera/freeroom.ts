import { type Box, FreeRoom } from '#base/freeroom';
import type { ReplayPage } from '../page';

declare module '../page' {
  interface ReplayPage {
    /** What the page's bars, sheets and panes leave of the picture; `data-covers` says which those are. */
    room: FreeRoom;
  }
}

/** A boat with its name and the water around it needs so much, px; with less, panels fold. */
const LEAST = { width: 120, height: 240 };

/** Tells the map, the boats' names and the page's styles where nothing covers the picture. `frame.ts` moves the picture
 *  itself there. */
export function makeFreeRoom(page: ReplayPage): void {
  const { view, fleet, map2d } = page;
  const room = new FreeRoom({ picture: view.renderer.domElement, least: LEAST });
  page.room = room;
  room.listen(() => {
    const { rect, picture } = room;
    fleet._obs = map2d.boxes = room.wordless();
    map2d.reserve = {
      left: rect.left - picture.left,
      top: rect.top - picture.top,
      right: picture.right - rect.right,
      bottom: picture.bottom - rect.bottom,
    };
    writeStyles(rect);
    page.wake();
  });
  room.measure();
}

/** For what stands over the picture without covering it: words, and the compass. */
function writeStyles({ left, top, right, bottom }: Readonly<Box>): void {
  const { style } = document.documentElement;
  const places = { left, top, width: right - left, height: bottom - top };
  for (const [name, px] of Object.entries(places)) style.setProperty(`--free-${name}`, `${Math.round(px)}px`);
}
