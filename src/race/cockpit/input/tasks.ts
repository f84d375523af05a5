import { clamp } from '#base/numbers';

/** What a finger does until it is lifted. Steering goes by its way across the screen, sheeting by its height. */
export interface Task {
  readonly role: 'steer' | 'sheet' | 'look';
  /** Where the rudder is amidships or the sheet fully in, and the way from there to 1, px. */
  readonly zero: number;
  readonly span: number;
}

type Box = Pick<DOMRect, 'left' | 'top' | 'width' | 'height'>;

/** Share of the window that a finger on the water goes to full helm, and its limits in px. */
const STEER = { share: 0.13, least: 45, most: 95 };
/** Of the whole sheet, px. */
const SHEET_WAY = 200;
/** A pad's ends are reached before the finger leaves it, px. */
const PAD_END = 25;
const LEAST_PAD = 20;

export const LOOK: Task = { role: 'look', zero: 0, span: 1 };

export function steerFrom(x: number, viewport: number): Task {
  return { role: 'steer', zero: x, span: clamp(STEER.share * viewport, STEER.least, STEER.most) };
}

export function steerOn({ left, width }: Box): Task {
  return { role: 'steer', zero: left + width / 2, span: Math.max(LEAST_PAD, width / 2 - PAD_END) };
}

/** A finger that moves up eases the sheet. */
export function sheetFrom(y: number, sheet: number): Task {
  return { role: 'sheet', zero: y + SHEET_WAY * sheet, span: -SHEET_WAY };
}

export function sheetOn({ top, height }: Box): Task {
  const way = Math.max(LEAST_PAD, height - 2 * PAD_END);
  return { role: 'sheet', zero: top + PAD_END + way, span: -way };
}

export function helmAt({ zero, span }: Task, x: number): number {
  return clamp((x - zero) / span, -1, 1);
}

export function sheetAt({ zero, span }: Task, y: number): number {
  return clamp((y - zero) / span, 0, 1);
}
