/*
 * Fills the screen below `top` with one number turned by a quarter, and makes the whole screen,
 * foot included, a tap that ends the zoom.
 */
import type { Metric } from '../metrics';
import { DP_W, INK, mono, SAFE_BOT } from './look';
import type { Part } from './parts';
import type { Pen } from './pen';
import { labelOf, type Scene, written } from './scene';

const SIDE = 24;
const CAPTION = { baseline: 32, h: 40 };
const CAPTION_LOOK = { font: mono(20, 600), color: INK.label } as const;

/** One number as large as the phone held sideways, its top on the screen's right. */
export function zoomed(pen: Pen, scene: Scene, metric: Metric, top: number): Part {
  const bottom = pen.height - SAFE_BOT;
  const length = bottom - top;
  const caption = scene.t('ph_turn_sideways', { k: labelOf(scene, metric) });
  const value = written(scene, metric);
  return {
    top,
    bottom,
    shows: [caption, ...value].join('\n'),
    taps: [{ id: 'unzoom', x: 0, y: 0, w: DP_W, h: pen.height }],
    paint({ ctx }) {
      // From here x runs down the screen and y from its right edge to the left, so the box is
      // `length` wide and `DP_W` high. The turn is not undone here: the caller has to restore the
      // context.
      ctx.translate(DP_W, top);
      ctx.rotate(Math.PI / 2);
      pen.text(caption, SIDE, CAPTION.baseline, { ...CAPTION_LOOK, maxWidth: length - 2 * SIDE });
      const box = { x: SIDE, y: CAPTION.h, w: length - 2 * SIDE, h: DP_W - CAPTION.h };
      pen.autoFit(value, box, 0.97);
    },
  };
}
