import './freeroom.css';

import { byId } from '#base/elements';
import { type Box, FreeRoom } from '#base/freeroom';
import { clamp } from '#base/numbers';
import type { World } from '#race/world/world';
import type { Component } from '../component';
import { rowIn } from './row';

/** The boat with its guide's arrow and a message needs so much, px; with less, panels fold. */
const LEAST = { width: 200, height: 220 };
/** Between a panel and the words beside it, px. */
const GAP = 8;
/** As high a row is looked for, px. */
const ROW = { words: 110, notes: 50 };
/** Shares of the window's height: where the cameras show the boat, and half of what it fills there. */
const BOAT = { at: 0.55, half: 0.1 };
/** Beside the boat, above it for a message, and below it for the guide's arrow, px. */
const AROUND = { side: 100, above: 60, below: 90 };
/** The picture gets there in about so many seconds. */
const FOLLOW_S = 0.3;

/** Words that other parts bring along, and where they stand: of the row above the boat, the first stay for long. */
const WORDS = { lasting: ['gdLine'], words: ['rxBoardCall'], notes: ['rxFlat'] };

/** Keeps the player's boat, the words about it and the guide's arrow where no panel covers the picture. */
export function makeFreeRoom(_game: unknown, world: World): Component {
  for (const [row, ids] of Object.entries(WORDS)) {
    for (const id of ids) byId(row).prepend(byId(id));
  }
  const lasting = byId('lasting');
  const room = new FreeRoom({ picture: byId('gl'), least: LEAST });
  /** What is left for the picture below the lasting words. */
  const free: Box = { left: 0, top: 0, right: 0, bottom: 0 };
  world.guide.room = free;
  const wanted = { x: 0, y: 0 };
  const shift = { x: 0, y: 0 };

  function place(): void {
    const { left, top, right, bottom } = room.rect;
    const middle = (left + right) / 2;
    for (const [id, from, to] of [
      ['words', top, top + ROW.words],
      ['notes', bottom - ROW.notes, bottom],
    ] as const) {
      const row = rowIn({ left: 0, right: innerWidth, top: from, bottom: to }, middle, room.boxes);
      const { style } = byId(id);
      style.left = `${Math.round(row.left + GAP)}px`;
      style.width = `${Math.round(row.right - row.left - 2 * GAP)}px`;
    }
    byId('words').style.top = `${Math.round(top + GAP)}px`;
    byId('notes').style.bottom = `${Math.round(innerHeight - bottom + GAP)}px`;
    aim();
  }

  /** Moves the picture no further than it must. */
  function aim(): void {
    const { offsetHeight: height } = lasting;
    Object.assign(free, room.rect);
    if (height) free.top = Math.min(free.bottom, free.top + height + GAP);
    const half = BOAT.half * innerHeight;
    wanted.x = into(innerWidth / 2, free.left + AROUND.side, free.right - AROUND.side);
    wanted.y = into(BOAT.at * innerHeight, free.top + AROUND.above + half, free.bottom - AROUND.below - half);
  }

  room.listen(place);
  new ResizeObserver(aim).observe(lasting);
  return {
    raceBegins() {
      room.measure();
      place();
      Object.assign(shift, wanted);
    },
    show(_, { dt }) {
      const left = Math.exp(-dt / FOLLOW_S);
      shift.x = wanted.x + (shift.x - wanted.x) * left;
      shift.y = wanted.y + (shift.y - wanted.y) * left;
      world.view.setShift(shift.x, shift.y);
    },
  };
}

/** How far a point has to move into a stretch, or to its middle where that is short. */
function into(at: number, from: number, to: number): number {
  return (from < to ? clamp(at, from, to) : (from + to) / 2) - at;
}
