/*
 * Makes a strip that shows either the search for a fix or the accuracy with a coloured dot; the
 * search wins where both could stand. A zoomed number hides the accuracy but not the search.
 */
import { DP_W, INK, MARGIN, mono } from './look';
import type { Part } from './parts';
import type { Pen } from './pen';
import type { Scene } from './scene';

const HEIGHT = 24;
const BASELINE = 18;
/**
 * In rising order, since the first grade that reaches the accuracy is taken.
 */
const GRADES = [
  { upToM: 1.5, color: '#54D6A0' },
  { upToM: 5, color: '#FFCE4D' },
  { upToM: Infinity, color: '#9FB4BD' },
];
const DOT = { x: MARGIN + 5.5, y: 12.5, r: 5.5 };
const ACCURACY = { x: 31, look: { font: mono(15, 600), color: INK.label } };
const SEARCH = {
  font: mono(14, 500),
  color: INK.gold,
  align: 'center',
  maxWidth: DP_W - 2 * MARGIN,
} as const;

/** How well the phone knows where it is, or that it is still finding out. */
export function fixLine({ data: { accuracyM, hasFix }, zoom, t }: Scene, top: number): Part {
  const isKnown = typeof accuracyM === 'number' && Number.isFinite(accuracyM) && !zoom;
  const search = hasFix === false ? t('ph_acquiring') : '';
  const accuracy = isKnown && !search ? `±${Math.round(accuracyM)} m` : '';
  // Graded before rounding: 1.5 and 1.6 both read ±2 m but differ in colour, so `shows` needs the
  // colour as well.
  const color = GRADES.find(({ upToM }) => (accuracyM ?? Infinity) <= upToM)?.color ?? '';
  return {
    top,
    bottom: top + HEIGHT,
    shows: `${accuracy}${color}${search}`,
    paint(pen) {
      pen.text(search, DP_W / 2, top + BASELINE, SEARCH);
      if (accuracy) paintAccuracy(pen, accuracy, color, top);
    },
  };
}

function paintAccuracy(pen: Pen, accuracy: string, color: string, top: number): void {
  // Without a new path, the fill would also take in what was laid before.
  pen.ctx.beginPath();
  pen.ctx.arc(DOT.x, top + DOT.y, DOT.r, 0, 2 * Math.PI);
  pen.fill(color);
  pen.text(accuracy, ACCURACY.x, top + BASELINE, ACCURACY.look);
}
