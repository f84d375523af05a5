/*
 * Divides the room between `top` and the foot into parts that meet without gaps: a small number,
 * the large one, the shift's sign and, in the wind layout, the arrow. The lower edges are reckoned
 * upwards from the foot, and the large number gets what is left between. Texts are made when the
 * parts are built, so `shows` and `paint` tell the same.
 */
import { isDrifting, type Metric } from '../metrics';
import type { HudLayout } from '../settings';
import { FOOT_H } from './foot';
import { DP_W, INK, MARGIN, mono } from './look';
import type { Part } from './parts';
import type { Pen } from './pen';
import { labelOf, type Scene, written } from './scene';
import { paintShift, SHIFT_SIGN_H, shiftText } from './shiftsign';
import { WIND_H, windArrow } from './windarrow';

const LABEL = { baseline: 30, h: 40 };
const LABEL_LOOK = {
  font: mono(30, 600),
  color: INK.label,
  align: 'center',
  maxWidth: DP_W - 2 * MARGIN,
} as const;
const CORNER_H = 62;
const CORNER_LABEL = { font: mono(22, 600), color: INK.label } as const;
const CORNER_VALUE = { font: mono(50, 700), align: 'right' } as const;
const SIGN_GAP = 12;

/** One very large number, a second one small above it, and the wind's shift below. */
export function single(pen: Pen, scene: Scene, layout: Exclude<HudLayout, 'stack'>, top: number): Part[] {
  const end = pen.height - FOOT_H;
  const windTop = layout === 'wind' ? end - WIND_H : end;
  // The sign's room is kept even while there is no shift, so the large number does not change its
  // size when one comes or goes.
  const signTop = windTop - SHIFT_SIGN_H - SIGN_GAP;
  const numberTop = top + CORNER_H;
  const parts = [
    corner(scene, layout === 'speed' ? 'heading' : 'speed', top),
    primary(scene, layout, numberTop, signTop),
    sign(scene, signTop, windTop),
  ];
  if (layout === 'wind') parts.push(windArrow(scene, windTop));
  return parts;
}

function corner(scene: Scene, metric: Metric, top: number): Part {
  const label = labelOf(scene, metric);
  // Joins number and unit: `245 °` closes up to `245°`, while other units keep their space. An
  // empty unit would leave a space at the end, which `trim` takes off.
  const value = written(scene, metric).join(' ').replace(' °', '°').trim();
  const baseline = top + CORNER_H - 12;
  return {
    top,
    bottom: top + CORNER_H,
    shows: `${label}\n${value}`,
    paint(pen) {
      pen.text(label, MARGIN, baseline, CORNER_LABEL);
      pen.text(value, DP_W - MARGIN, baseline, CORNER_VALUE);
    },
  };
}

function primary(scene: Scene, metric: 'speed' | 'heading' | 'wind', top: number, bottom: number): Part {
  const { data, t } = scene;
  // Only the heading gets the compass tag, and only while the boat is drifting.
  const isCompass = metric === 'heading' && isDrifting(data);
  const label = labelOf(scene, metric) + (isCompass ? t('ph_tag_compass') : '');
  const value = written(scene, metric);
  return {
    top,
    bottom,
    shows: [label, ...value].join('\n'),
    paint(pen) {
      pen.text(label, DP_W / 2, top + LABEL.baseline, LABEL_LOOK);
      const y = top + LABEL.h;
      pen.autoFit(value, { x: 0, y, w: DP_W, h: bottom - y }, 0.95, true);
    },
  };
}

function sign(scene: Scene, top: number, bottom: number): Part {
  return {
    top,
    bottom,
    shows: shiftText(scene),
    paint: (pen) => paintShift(pen, scene, top),
  };
}
