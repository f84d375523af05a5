/*
 * Turns wind and heading into an arrow and a line of text below it. Both come from one wind
 * direction; when that is unknown, the arrow is left out and the line says so, while the part
 * keeps its height.
 */
import { wrap360 } from '#base/geo';
import type { PhoneHudData } from '../data';
import { compass8 } from '../format';
import { DP_W, INK, MARGIN, mono } from './look';
import type { Part } from './parts';
import type { Pen } from './pen';
import type { Scene } from './scene';

const ARROW = { side: 130, line: 9 };
const LINE_H = 34;
export const WIND_H = ARROW.side + LINE_H + 8;
const LINE_LOOK = {
  font: mono(22, 600),
  color: INK.label,
  align: 'center',
  maxWidth: DP_W - 2 * MARGIN,
} as const;

/** Where the wind blows as seen from the boat, whose bow is up, and where it comes from on the compass. */
export function windArrow({ data, trip, t }: Scene, top: number): Part {
  const from = windFrom(data);
  const heading = Math.round(trip.value('heading', data) ?? 0);
  // The wind is told by where it comes from, the arrow by where it goes, hence the half turn. Wind
  // from 300 on a heading of 90 gives 390, wrapped to 30: a little right of the bow.
  const flow = from === null ? null : Math.round(wrap360(from - heading + 180));
  const line = from === null ? t('ph_wind_wait') : fromText(compass8(from), data.windSrc, t);
  return {
    top,
    bottom: top + WIND_H,
    shows: `${flow}\n${line}`,
    paint(pen) {
      if (flow !== null) paintArrow(pen, flow, top + ARROW.side / 2);
      pen.text(line, DP_W / 2, top + ARROW.side + LINE_H - 10, LINE_LOOK);
    },
  };
}

/**
 * Without a true direction it is worked out from the boat: heading 350 and wind angle 45 make 395,
 * wrapped to 35.
 */
function windFrom({ twdDeg, hdgDeg, twaDeg }: PhoneHudData): number | null {
  return twdDeg ?? (twaDeg === null ? null : wrap360(hdgDeg + twaDeg));
}

function fromText(c: string, source: string | null | undefined, t: Scene['t']): string {
  // An undefined source is named by the coach text; null or an empty one leaves the source out of
  // the line.
  const s = source === undefined ? t('ph_src_coach') : source;
  return s ? t('ph_wind_from_src', { c, s }) : t('ph_wind_from', { c });
}

function paintArrow(pen: Pen, flowDeg: number, middle: number): void {
  const { ctx } = pen;
  const { side, line } = ARROW;
  ctx.save();
  ctx.translate(DP_W / 2, middle);
  ctx.rotate((flowDeg * Math.PI) / 180);
  ctx.beginPath();
  ctx.moveTo(0, 0.4 * side);
  ctx.lineTo(0, -0.4 * side);
  ctx.moveTo(-0.22 * side, -0.14 * side);
  ctx.lineTo(0, -0.4 * side);
  ctx.lineTo(0.22 * side, -0.14 * side);
  ctx.lineCap = ctx.lineJoin = 'round';
  pen.stroke(INK.white, line);
  ctx.restore();
}
