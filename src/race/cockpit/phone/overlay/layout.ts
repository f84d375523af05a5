import { clamp } from '#base/numbers';

export interface Area {
  x: number;
  y: number;
  w: number;
  h: number;
}

/** Of the phone's frame, px. */
export interface PhonePlace {
  left: number;
  top: number;
  width: number;
  height: number;
}

/** Shares of the phone's frame that its screen fills. */
export const SCREEN = { x: 0.032, y: 0.016, w: 0.936, h: 0.968 };

/** A page counts as upright when it is narrower than this share of its height. */
const UPRIGHT = 0.95;

const HINT = { keys: 52, end: 12, top: { upright: 66, wide: 16 }, least: 220, side: 12, cardGap: 14 };
const CARD = { share: 0.3, least: 260, most: 380, gap: 64, down: 0.28 };
const DOCK = {
  keys: 44,
  gap: 10,
  topBar: 64,
  bottomBar: { upright: 150, wide: 110 },
  /** The round buttons over the phone. */
  buttons: 48,
  least: 160,
  most: 520,
  /** Of the page's width, or of its height, and of an upright page's height at most. */
  share: { upright: 0.36, wide: 0.6, tall: 0.35 },
};
/** The phone is at most so high while numbers are chosen on it, px. */
const PICK_H = 680;

export function isUpright({ w, h }: Area): boolean {
  return w < UPRIGHT * h;
}

export function cardWidth(area: Area): number {
  return isUpright(area) ? area.w - 2 * HINT.side : clamp(CARD.share * area.w, CARD.least, CARD.most);
}

/** A large phone with a hint's card under it, or to its right on a wide page. */
export function hintLayout(
  area: Area,
  aspect: number,
  cardH: number,
): { phone: PhonePlace; card: { left: number; top: number } } {
  const upright = isUpright(area);
  const cardW = cardWidth(area);
  const topRow = upright ? HINT.top.upright : HINT.top.wide;
  const freeH = area.h - topRow - HINT.end - (upright ? cardH + HINT.cardGap : 0);
  const freeW = area.w - 2 * HINT.keys - (upright ? 0 : cardW + CARD.gap);
  const height = Math.max(HINT.least, Math.min(freeH, freeW / aspect));
  const width = height * aspect;
  const top = area.y + topRow + Math.max(0, (freeH - height) / 2);
  const both = upright ? width : width + CARD.gap + cardW;
  const left = area.x + (area.w - both) / 2;
  const card = upright
    ? { left: area.x + HINT.side, top: top + height + HINT.cardGap }
    : {
        left: left + width + CARD.gap,
        top: Math.min(top + CARD.down * height, area.y + area.h - HINT.end - cardH),
      };
  return { phone: { left, top, width, height }, card };
}

/** A small phone at the right edge, beside the race; `cardEnd` is the lower edge of what stands above it there. */
export function dockLayout(area: Area, aspect: number, cardEnd: number): PhonePlace {
  const shape = isUpright(area) ? 'upright' : 'wide';
  const end = area.y + area.h - DOCK.bottomBar[shape] - DOCK.buttons;
  // A low page has no room for both.
  const below = Math.max(area.y + DOCK.topBar, Math.min(cardEnd, end - DOCK.least));
  const freeH = Math.max(DOCK.least, end - below);
  const wished =
    shape === 'upright'
      ? Math.min((DOCK.share.upright * area.w) / aspect, DOCK.share.tall * area.h)
      : DOCK.share.wide * area.h;
  const height = Math.round(Math.min(freeH, wished, DOCK.most));
  const width = Math.round(height * aspect);
  const spare = shape === 'wide' ? Math.max(0, (freeH - height) / 2) : 0;
  return { left: atRight(area, width), top: below + DOCK.buttons + spare, width, height };
}

/** Large enough for fingers to choose on. Where a page is low, only the picker's card is sure to be seen, which stands in
 *  the screen's middle and fills `cardShare` of its height. */
export function pickLayout(area: Area, aspect: number, cardShare: number): PhonePlace {
  const freeW = area.w - DOCK.keys - 2 * DOCK.gap;
  const freeH = (area.h - 2 * DOCK.gap) / (cardShare * SCREEN.h);
  const height = Math.min(PICK_H, freeH, freeW / aspect);
  const width = height * aspect;
  return { left: atRight(area, width), top: area.y + (area.h - height) / 2, width, height };
}

function atRight({ x, w }: Area, width: number): number {
  return x + w - width - DOCK.keys - DOCK.gap;
}
