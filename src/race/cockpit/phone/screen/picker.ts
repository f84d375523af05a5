/*
 * Lays a card over the parts of a page and gives back one part that paints both, the page dimmed.
 * The card is a column of items, each with its height, its painting and, where it can be pressed,
 * its taps. The heights are added up first to centre the card; then each item gets its y, which
 * its painting and its taps share. Nothing here changes the choice: a tap only carries an id such
 * as `hz:5`.
 */
import { HUD_ALL } from '../metrics';
import { HUD_HZ, PRESETS } from '../settings';
import { paintButton } from './foot';
import { DP_W, type Font, INK, lineAround, RADIUS, SAFE_TOP, sans } from './look';
import type { Part, Tap } from './parts';
import type { Pen } from './pen';
import type { Scene } from './scene';

const CARD = { w: 372, padding: 18, gap: 8 };
const INNER = CARD.w - 2 * CARD.padding;
const LEFT = (DP_W - INNER) / 2;
const CHIP = { font: sans(17, 600), padding: 10, gap: 8, row: 46, h: 38 };
const TITLE = { font: sans(20, 700), line: 24, color: INK.ink };
const HEADING = { font: sans(15, 600), line: 18, color: INK.ink };
const NOTE = { font: sans(14), line: 18, color: INK.mut };
const DONE_H = 52;
const DIM = 'rgb(0 0 0 / 60%)';

interface Chip {
  id: string;
  caption: string;
  isChosen: boolean;
}

/** One thing of the card, which stands below those before it. */
interface Item {
  h: number;
  paint(y: number): void;
  taps?(y: number): Tap[];
}

/** The card to choose numbers with, over the page as it is. */
export function picker(pen: Pen, scene: Scene, edit: readonly string[], beneath: readonly Part[]): Part {
  const { t, hz } = scene;
  const metrics = HUD_ALL.map((key) => chip(`chip:${key}`, t(`ph_k_${key}`), edit.includes(key)));
  // A preset is chosen only when the same keys stand in the same order: heading, speed, time does
  // not light the one with speed, heading, time.
  const presets = PRESETS.map(({ label, keys }) =>
    chip(`preset:${label}`, t(label), keys.join() === edit.join()),
  );
  const rates = HUD_HZ.map((n) => chip(`hz:${n}`, t('ph_hz', { n }), n === hz));
  const done: Item = {
    h: DONE_H,
    paint: (y) => paintButton(pen, doneBox(y), t('ph_done'), true),
    taps: (y) => [doneBox(y)],
  };
  const items = [
    words(pen, t('ph_pick'), TITLE),
    words(pen, t('ph_pick_note'), NOTE),
    chips(pen, metrics),
    words(pen, t('ph_presets'), HEADING),
    chips(pen, presets),
    words(pen, t('ph_refresh'), HEADING),
    chips(pen, rates),
    words(pen, t('ph_refresh_note'), NOTE),
    done,
  ];
  // Each item brings a gap, but none follows the last, so one is taken off at the start: items of
  // 24, 46 and 52 give 36 - 8 + 122 + 24 = 174.
  const h = items.reduce((sum, item) => sum + item.h + CARD.gap, 2 * CARD.padding - CARD.gap);
  const cardTop = Math.max(SAFE_TOP, (pen.height - h) / 2);
  const card = { id: 'card', x: (DP_W - CARD.w) / 2, y: cardTop, w: CARD.w, h };
  let y = cardTop + CARD.padding;
  const placed = items.map((item) => {
    const place = { item, y };
    y += item.h + CARD.gap;
    return place;
  });
  // The taps run from back to front: the whole screen, the card, then chips and button. Those of
  // the parts beneath are not passed on.
  return {
    top: 0,
    bottom: pen.height,
    shows: [...beneath.map(({ shows }) => shows), edit.join(), hz, t('ph_pick')].join('\n'),
    taps: [
      { id: 'dismiss', x: 0, y: 0, w: DP_W, h: pen.height },
      card,
      ...placed.flatMap(({ item, y }) => item.taps?.(y) ?? []),
    ],
    paint() {
      for (const part of beneath) pen.strip(part.top, part.bottom, () => part.paint(pen));
      pen.ctx.fillStyle = DIM;
      pen.ctx.fillRect(0, 0, DP_W, pen.height);
      pen.rrect(card.x, card.y, card.w, card.h, RADIUS);
      pen.fill(INK.card);
      for (const { item, y } of placed) item.paint(y);
    },
  };
}

function chip(id: string, caption: string, isChosen: boolean): Chip {
  return { id, caption, isChosen };
}

function doneBox(y: number): Tap {
  return { id: 'done', x: LEFT, y, w: INNER, h: DONE_H };
}

function words(
  pen: Pen,
  text: string,
  { font, line, color }: { font: Font; line: number; color: string },
): Item {
  const wrapped = pen.wrap(text, INNER, font);
  return {
    h: wrapped.length * line,
    paint(y) {
      wrapped.forEach((words, i) => {
        pen.text(words, LEFT, y + i * line + font.size, { font, color });
      });
    },
  };
}

/** Chips from left to right, in as many rows as they need. */
function chips(pen: Pen, all: readonly Chip[]): Item {
  let x = 0;
  let row = 0;
  const places = all.map(({ id, caption }) => {
    const w = pen.width(caption, CHIP.font) + 2 * CHIP.padding;
    // With 336 to fill, three chips of 120 start at 0, 128 and, as 256 + 120 is too much, at 0 of
    // the next row. `x > 0` keeps a chip wider than the card from leaving an empty row before it.
    if (x > 0 && x + w > INNER) {
      x = 0;
      row++;
    }
    // `y` counts from the item's own top; `taps` and `paint` add where the item stands. A tap has
    // the full row of 46, the drawn chip only the middle 38.
    const place = { id, x: LEFT + x, y: row * CHIP.row, w, h: CHIP.row };
    x += w + CHIP.gap;
    return place;
  });
  return {
    h: (row + 1) * CHIP.row,
    taps: (y) => places.map((place) => ({ ...place, y: y + place.y })),
    paint(y) {
      all.forEach((one, i) => {
        const { x, y: rowY, w } = places[i]!;
        paintChip(pen, one, x, y + rowY + (CHIP.row - CHIP.h) / 2, w);
      });
    },
  };
}

function paintChip(pen: Pen, { caption, isChosen }: Chip, x: number, y: number, w: number): void {
  pen.rrect(x, y, w, CHIP.h, RADIUS);
  if (isChosen) pen.fill(INK.ink);
  else pen.stroke(INK.outline, 1.5);
  const color = isChosen ? INK.sea : INK.ink;
  pen.text(caption, x + CHIP.padding, lineAround(y + CHIP.h / 2, CHIP.font), { font: CHIP.font, color });
}
