import { byId } from '#base/elements';
import { type Box, FreeRoom } from '#base/freeroom';
import { largestFree } from '#base/freeroom/largest';
import { clamp } from '#base/numbers';
import type { PhoneOverlay } from '#race/cockpit/phone';
import type { World } from '#race/world/world';
import type { ScreenBox } from '#world/fleet/types';
import type { Component } from '../component';
import type { Game } from '../game';
import { rowIn } from './row';

declare module '../game' {
  interface Game {
    /** What the page's panels leave of the picture; `data-covers` says which those are. There with the 3D picture. */
    room?: FreeRoom;
  }
}

/** The boat with its guide's arrow and a message needs so much, px; with less, panels fold. */
const LEAST = { width: 200, height: 250 };
/** Who keeps clear of whom, of the pieces that find their own place: the lens of the phone. */
export const ORDER = { phone: 1, lens: 2 };
/** Between a panel and the words beside it, px. */
const GAP = 8;
/** As high a row is looked for above the boat, px. */
const WORDS_HEIGHT = 110;
/** In less, words stand one below the other, px. */
const WORDS_WIDTH = 130;
/** What a note needs, px. */
const NOTE = { width: 200, height: 60 };
/** Shares of the window's height: where the cameras show the boat, and half of what it fills there. */
const BOAT = { at: 0.55, half: 0.1 };
/** Beside the boat, above it for a message, and below it for the guide's arrow, px. */
const AROUND = { side: 100, above: 70, below: 90 };
/** When panels open or close, the picture moves to its new place in about so many seconds. */
const FOLLOW_S = 0.3;

/** Elements of other components that are moved into the page's places for words: `words` is above the boat, with those
 *  that stay for long in `lasting`, and `notes` is below it. */
const WORDS = { lasting: ['gdLine'], words: ['rxBoardCall'], notes: ['rxFlat'] };
/** The names of boats and marks in the picture keep clear of these, too. */
const OVER_NAMES = ['lasting', 'hint', 'msg'];

/** Keeps the player's boat, the words about it and the guide's arrow where no panel covers the picture. */
export function makeFreeRoom(game: Game, world: World): Component {
  for (const [row, ids] of Object.entries(WORDS)) {
    for (const id of ids) byId(row).prepend(byId(id));
  }
  const lasting = byId('lasting');
  const isCalm = matchMedia('(prefers-reduced-motion: reduce)');
  const room = new FreeRoom({ picture: byId('gl'), least: LEAST });
  game.room = room;
  // The player may have dragged it anywhere.
  room.divide(() => game.card!.relayout());
  followPhone(room, game.raceUi!.overlay);
  /** What is left for the picture below the lasting words. */
  const free: Box = { left: 0, top: 0, right: 0, bottom: 0 };
  world.guide.room = free;
  const wanted = { x: 0, y: 0 };
  const shift = { x: 0, y: 0 };

  function place(): void {
    const { left, top, right } = room.rect;
    const bounds = { left: 0, right: innerWidth, top, bottom: top + WORDS_HEIGHT };
    let row = rowIn(bounds, (left + right) / 2, room.boxes);
    // Between many open panels, a place away from the boat is better than a word a line.
    if (row.right - row.left < WORDS_WIDTH) row = largestFree(room.picture, room.boxes, undefined, NOTE);
    Object.assign(byId('words').style, { top: px(row.top + GAP), ...sides(row) });
    aim();
  }

  /** Moves the picture no further than it must. */
  function aim(): void {
    const { offsetHeight: height } = lasting;
    cover();
    Object.assign(free, room.rect);
    if (height) free.top = Math.min(free.bottom, free.top + height + GAP);
    const middle = BOAT.at * innerHeight;
    const half = BOAT.half * innerHeight;
    wanted.x = into(innerWidth / 2, free.left + AROUND.side, free.right - AROUND.side);
    wanted.y = into(middle, free.top + AROUND.above + half, free.bottom - AROUND.below - half);
    placeNotes(middle + wanted.y + half);
  }

  function cover(): void {
    const words = OVER_NAMES.map((id) => byId(id).getBoundingClientRect());
    const seen = words.filter(({ width, height }) => width && height);
    world.covered = [
      ...room.wordless(),
      ...seen.map(({ left, top, right, bottom }): ScreenBox => [left, top, right, bottom]),
    ];
  }

  /** Somewhere below the boat, also between the controls. Where there is no room they lie over these for their short
   *  time, and let presses through. */
  function placeNotes(top: number): void {
    const below = { left: 0, right: innerWidth, top, bottom: innerHeight };
    const place = largestFree(below, room.boxes, undefined, NOTE);
    const hasRoom = place.right - place.left >= NOTE.width && place.bottom - place.top >= NOTE.height;
    const upright = hasRoom
      ? { top: 'auto', bottom: px(innerHeight - place.bottom + GAP) }
      : { top: px(top + GAP), bottom: 'auto' };
    Object.assign(byId('notes').style, upright, sides(hasRoom ? place : below));
  }

  room.listen(place);
  const sizes = new ResizeObserver(aim);
  for (const id of OVER_NAMES) sizes.observe(byId(id));
  return {
    raceBegins() {
      room.measure();
      place();
      Object.assign(shift, wanted);
    },
    show(_, { dt }) {
      const left = isCalm.matches ? 0 : Math.exp(-dt / FOLLOW_S);
      shift.x = wanted.x + (shift.x - wanted.x) * left;
      shift.y = wanted.y + (shift.y - wanted.y) * left;
      world.view.setShift(shift.x, shift.y);
    },
  };
}

function followPhone(room: FreeRoom, phone: PhoneOverlay | null): void {
  if (!phone) return;
  phone.onChange = () => room.measure();
  room.follow({ order: ORDER.phone, elements: () => phone.elements, place: () => phone.place() });
}

function sides({ left, right }: Box): { left: string; right: string } {
  return { left: px(left + GAP), right: px(innerWidth - right + GAP) };
}

function px(length: number): string {
  return `${Math.round(length)}px`;
}

/** How far a point has to move into a stretch, or to its middle where that is short. */
function into(at: number, from: number, to: number): number {
  return (from < to ? clamp(at, from, to) : (from + to) / 2) - at;
}
