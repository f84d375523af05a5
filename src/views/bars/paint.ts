import type { Span } from '#base/span';
import { accColor, spdColor } from '#session/tracks/colors';
import type { ActivityBins } from './bins';
import { sliderX } from './slidermap';

/** All that the chart shows. */
export interface Chart {
  data: ActivityBins | null;
  loading: boolean;
  color: 'speed' | 'acc';
  /** The stretch of time under the slider. */
  window: Span;
  /** The window is only a part of the session, and gets time ticks. */
  isZoomed: boolean;
  /** The stretch of time that is played over and over. */
  span: Span | null;
  cuts: readonly number[];
  /** px kept free above the bars. */
  padTop: number;
}

/** px */
const FOOT = 4;
const EDGE = 6;
const BASELINE = 'rgb(255 255 255 / 7%)';
const LOOP = { fill: 'rgb(255 181 71 / 32%)', line: '#ffb547', lineWidth: 1.5, inset: 2, narrowest: 14 };
const BAR = { gap: 0.6, narrowest: 1, lowest: 1.5, opacity: 0.9, whileLoading: 0.45 };
const CUT = { colour: 'rgb(255 92 92 / 90%)', width: 2, inset: 1 };
const TICK = { colour: '#06202b', width: 1, height: 9, opacity: 0.6 };
const MINUTE = 60_000;
/** The longest zoom window with each gap between its ticks, ms; longer windows have none. */
const TICK_STEPS = [
  [2 * MINUTE, 10_000],
  [10 * MINUTE, MINUTE],
  [45 * MINUTE, 5 * MINUTE],
] as const;
/** Every so many ticks, one stands out. */
const LONG_EVERY = 6;
const LONG_TICK = { width: 2, height: 16, opacity: 0.85 };
/** Metres of a full bar at least, for boats that never moved. */
const LEAST_DISTANCE = 0.001;

/** Paints the chart anew, `width` by `height` px. */
export function paintChart(g: CanvasRenderingContext2D, width: number, height: number, chart: Chart): void {
  g.clearRect(0, 0, width, height);
  g.fillStyle = BASELINE;
  g.fillRect(EDGE, height - FOOT - 1, width - 2 * EDGE, 1);
  if (chart.span) paintLoop(g, width, height, chart.span, chart.window);
  if (chart.data) paintBars(g, width, height, chart, chart.data);
  paintCuts(g, width, height, chart);
  if (chart.isZoomed) paintTicks(g, width, height, chart.window);
  g.globalAlpha = 1;
}

function paintLoop(
  g: CanvasRenderingContext2D,
  width: number,
  height: number,
  span: Span,
  window: Span,
): void {
  const from = sliderX(span[0], width, window);
  const to = sliderX(span[1], width, window);
  const broad = Math.max(LOOP.narrowest, to - from);
  const box = [(from + to - broad) / 2, LOOP.inset, broad, height - 2 * LOOP.inset] as const;
  g.fillStyle = LOOP.fill;
  g.fillRect(...box);
  g.strokeStyle = LOOP.line;
  g.lineWidth = LOOP.lineWidth;
  g.strokeRect(...box);
}

function paintBars(
  g: CanvasRenderingContext2D,
  width: number,
  height: number,
  { loading, color, window, padTop }: Chart,
  { rows, from_ms, step_ms }: ActivityBins,
): void {
  const foot = height - FOOT;
  const room = foot - Math.min(padTop, height / 2);
  const farthest = rows.reduce((most, { dist_m }) => Math.max(most, dist_m ?? 0), LEAST_DISTANCE);
  g.globalAlpha = loading ? BAR.whileLoading : BAR.opacity;
  for (const { b, dist_m, sog_avg, acc_avg } of rows) {
    const start = from_ms + (b - 1) * step_ms;
    const end = start + step_ms;
    if (end < window[0] || start > window[1]) continue;
    const left = Math.max(0, sliderX(start, width, window));
    const right = Math.min(width, sliderX(end, width, window));
    const tall = Math.max(BAR.lowest, ((dist_m ?? 0) / farthest) * room);
    g.fillStyle = color === 'acc' ? accColor(acc_avg) : spdColor(sog_avg ?? 0);
    g.fillRect(left, foot - tall, Math.max(BAR.narrowest, right - left - BAR.gap), tall);
  }
}

function paintCuts(
  g: CanvasRenderingContext2D,
  width: number,
  height: number,
  { cuts, window }: Chart,
): void {
  g.globalAlpha = 1;
  g.fillStyle = CUT.colour;
  for (const cut of cuts) {
    if (cut < window[0] || cut > window[1]) continue;
    const x = Math.round(sliderX(cut, width, window));
    g.fillRect(x - CUT.width / 2, CUT.inset, CUT.width, height - 2 * CUT.inset);
  }
}

function paintTicks(g: CanvasRenderingContext2D, width: number, height: number, window: Span): void {
  const step = tickStep(window[1] - window[0]);
  if (!step) return;
  g.fillStyle = TICK.colour;
  for (let n = Math.ceil(window[0] / step); n * step <= window[1]; n++) {
    const tick = n % LONG_EVERY === 0 ? LONG_TICK : TICK;
    const x = Math.round(sliderX(n * step, width, window));
    g.globalAlpha = tick.opacity;
    g.fillRect(x - Math.floor(tick.width / 2), height - FOOT - tick.height, tick.width, tick.height);
  }
}

/** The gap between the time ticks of a zoom window, ms; 0 for none. */
function tickStep(windowMs: number): number {
  return TICK_STEPS.find(([longest]) => windowMs <= longest)?.[1] ?? 0;
}
