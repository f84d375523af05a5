/*
 * Builds the strip at the screen's lower end: a caption for the side keys, one or two buttons and
 * the handle. The same boxes serve painting and taps, but for taps they are stretched to the
 * strip's full height. With a zoomed number the strip shrinks from 114 dp to 20 and holds the
 * handle alone.
 */
import { DP_W, INK, lineAround, MARGIN, mono, RADIUS, SAFE_BOT, sans } from './look';
import type { Part, Tap } from './parts';
import type { Box, Pen } from './pen';
import type { Scene } from './scene';

const BUTTON = { h: 52, gap: 10, font: sans(20, 600) };
const KEYS = { gap: 10, look: { font: mono(15, 600), color: INK.label, align: 'center' } } as const;
const HANDLE = { w: 108, h: 4, aboveEnd: 10, color: 'rgb(255 255 255 / 55%)' };
/** From the screen's lower end to the numbers. */
export const FOOT_H = SAFE_BOT + MARGIN + BUTTON.h + 28;

/** What the side keys do, and the buttons; a zoomed number has neither. */
export function foot(pen: Pen, { layout, zoom, t }: Scene): Part {
  // Zooming moves this edge, and `Painted` paints the whole screen anew when a part's place
  // changes, so `shows` need not name the zoom.
  const top = pen.height - (zoom ? SAFE_BOT : FOOT_H);
  const buttons = zoom ? [] : buttonsOf(layout === 'stack' ? ['edit', 'exit'] : ['exit'], pen.height);
  const keys = zoom ? '' : t('ph_volume');
  const captions = buttons.map(({ id }) => t(`ph_${id}`));
  return {
    top,
    bottom: pen.height,
    shows: [keys, ...captions].join('\n'),
    // Taps count over the foot's whole height: on a phone drawn small, the buttons alone are hard to hit.
    taps: buttons.map((box) => ({ ...box, y: top, h: FOOT_H })),
    paint() {
      paintHandle(pen);
      // There are no buttons then, and the caption below takes its height from the first one.
      if (zoom) return;
      pen.text(keys, DP_W / 2, buttons[0]!.y - KEYS.gap, { ...KEYS.look, maxWidth: DP_W - 2 * MARGIN });
      buttons.forEach((box, i) => {
        paintButton(pen, box, captions[i]!, box.id === 'exit');
      });
    },
  };
}

export function paintButton(pen: Pen, { x, y, w, h }: Box, caption: string, isFilled: boolean): void {
  pen.rrect(x, y, w, h, RADIUS);
  if (isFilled) pen.fill(INK.ink);
  else pen.stroke(INK.ink, 1.5);
  pen.text(caption, x + w / 2, lineAround(y + h / 2, BUTTON.font), {
    font: BUTTON.font,
    color: isFilled ? INK.sea : INK.ink,
    align: 'center',
    maxWidth: w - 2 * RADIUS,
  });
}

function buttonsOf(ids: readonly string[], screenH: number): Tap[] {
  // The buttons share 384 dp equally: one takes it all, two get (384 − 10) / 2 = 187 each and
  // start at 14 and 211.
  const w = (DP_W - 2 * MARGIN - BUTTON.gap * (ids.length - 1)) / ids.length;
  const y = screenH - SAFE_BOT - MARGIN - BUTTON.h;
  return ids.map((id, i) => ({ id, x: MARGIN + i * (w + BUTTON.gap), y, w, h: BUTTON.h }));
}

function paintHandle({ ctx, height }: Pen): void {
  // These are dp, so it must run inside `Pen.strip`, which sets the scale.
  ctx.fillStyle = HANDLE.color;
  ctx.fillRect((DP_W - HANDLE.w) / 2, height - HANDLE.aboveEnd, HANDLE.w, HANDLE.h);
}
