import type { Metric } from '../metrics';
import { MOST_KEYS } from '../settings';
import { FOOT_H } from './foot';
import { DP_W, INK, MARGIN, mono } from './look';
import type { Part } from './parts';
import type { Pen } from './pen';
import { labelOf, type Scene, written } from './scene';
import { paintShift, SHIFT_SIGN_H, shiftText } from './shiftsign';

const LABEL = { baseline: 24, h: 28 };
const LABEL_LOOK = {
  font: mono(26, 600),
  color: INK.label,
  align: 'center',
  maxWidth: DP_W - 2 * MARGIN,
} as const;
const SIGN_H = SHIFT_SIGN_H + 10;

/** The chosen numbers one above the other; a tap on one makes it fill the screen. */
export function stack(pen: Pen, scene: Scene, top: number): Part[] {
  // The wind's shift belongs to the course steered, and has its room there even while there is none.
  const signs = scene.keys.includes('heading') ? SIGN_H : 0;
  const rowH = (pen.height - FOOT_H - top - signs) / MOST_KEYS;
  let y = top;
  return scene.keys.map((metric) => {
    const signH = metric === 'heading' ? SIGN_H : 0;
    const part = row(scene, metric, y, rowH + signH, signH);
    y = part.bottom;
    return part;
  });
}

function row(scene: Scene, metric: Metric, y: number, h: number, signH: number): Part {
  const label = labelOf(scene, metric);
  const value = written(scene, metric);
  const shift = signH ? shiftText(scene) : '';
  return {
    top: y,
    bottom: y + h,
    shows: [label, ...value, shift].join('\n'),
    taps: [{ id: `zoom:${metric}`, x: 0, y, w: DP_W, h }],
    paint(pen) {
      pen.text(label, DP_W / 2, y + LABEL.baseline, LABEL_LOOK);
      pen.autoFit(value, { x: 0, y: y + LABEL.h, w: DP_W, h: h - LABEL.h - signH });
      if (shift) paintShift(pen, scene, y + h - signH);
    },
  };
}
