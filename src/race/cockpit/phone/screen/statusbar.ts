/*
 * Paints a clock, a battery and signal bars in the strip above `SAFE_TOP`. The time is read once,
 * when the part is made, so `shows` and the painted clock agree; battery and signal are fixed
 * drawings.
 */
import { DP_W, INK, SAFE_TOP, sans } from './look';
import type { Part } from './parts';
import type { Pen } from './pen';

const CLOCK = { x: 22, y: 19, font: sans(13, 500) };
const BATTERY = { x: DP_W - 44, y: 9, w: 20, h: 11, line: 1.2, level: 0.87 };
const SIGNAL = { bars: 4, w: 3.2, step: 5, least: 3, growth: 2.6, fromBattery: 30 };

/** The phone's own top row, for looks. */
export function statusBar(): Part {
  const clock = timeOfDay();
  return { top: 0, bottom: SAFE_TOP, shows: clock, paint: (pen) => paint(pen, clock) };
}

function paint(pen: Pen, clock: string): void {
  const { ctx } = pen;
  pen.text(clock, CLOCK.x, CLOCK.y, { font: CLOCK.font, color: INK.decoration });
  const { x, y, w, h, line, level } = BATTERY;
  pen.rrect(x, y, w, h, 2.5);
  pen.stroke(INK.decoration, line);
  ctx.fillStyle = INK.decoration;
  ctx.fillRect(x + w + 0.5, y + 3.5, 1.6, 4);
  ctx.fillRect(x + 2, y + 2, (w - 4) * level, h - 4);
  // The bars stand on the battery's lower edge and grow upwards, with heights of 3, 5.6, 8.2 and
  // 10.8.
  for (let bar = 0; bar < SIGNAL.bars; bar++) {
    const height = SIGNAL.least + SIGNAL.growth * bar;
    ctx.fillRect(x - SIGNAL.fromBattery + SIGNAL.step * bar, y + h - height, SIGNAL.w, height);
  }
}

function timeOfDay(): string {
  const now = new Date();
  return `${now.getHours()}:${String(now.getMinutes()).padStart(2, '0')}`;
}
