import { expect, test } from 'vitest';
import { type Chart, paintChart } from './paint';

const MINUTE = 60_000;
/**
 * Less the 12 px thumb, 100 px are left: in the window of 0 to 100 ms, x is 6 plus the time.
 */
const [WIDTH, HEIGHT] = [112, 44];

/** The boxes painted in each colour, as x and width. */
function paint(change: Partial<Chart>): Record<string, [x: number, width: number, height: number][]> {
  const boxes: ReturnType<typeof paint> = {};
  const g = {
    fillStyle: '',
    clearRect() {},
    strokeRect() {},
    fillRect(x: number, _y: number, width: number, height: number) {
      boxes[this.fillStyle] = [...(boxes[this.fillStyle] ?? []), [x, width, height]];
    },
  };
  const chart: Chart = {
    data: null,
    loading: false,
    color: 'speed',
    window: [0, 100],
    isZoomed: false,
    span: null,
    cuts: [],
    padTop: 10,
    ...change,
  };
  paintChart(g as unknown as CanvasRenderingContext2D, WIDTH, HEIGHT, chart);
  return boxes;
}

test('bars stand where their slice is under the slider, the farthest one full', () => {
  const rows = [
    { b: 1, dist_m: 20, sog_avg: 0 },
    { b: 2, dist_m: 10, sog_avg: 9 },
    { b: 9, dist_m: 40, sog_avg: 0 },
  ];
  const boxes = paint({ data: { from_ms: 0, to_ms: 1500, step_ms: 50, bins: 30, rows } });
  // The room is 44 − 4 − 10 = 30 px, and 20 of 40 m fill half of it. The width is 50 px less the
  // gap of 0.6.
  expect(boxes['rgb(255,93,93)'], 'the one outside the window gives the measure').toEqual([[6, 49.4, 15]]);
  expect(boxes['rgb(67,232,216)']).toEqual([[56, 49.4, 7.5]]);
  const still = { from_ms: 0, to_ms: 50, step_ms: 50, bins: 1, rows: [{ b: 1, dist_m: 0, acc_avg: null }] };
  // No distance at all still gets the lowest bar.
  expect(paint({ data: still, color: 'acc' })['#5b7683']).toEqual([[6, 49.4, 1.5]]);
});

test('cuts, loops and time ticks', () => {
  // Only the cut at 100 is inside the window, its edge included.
  expect(paint({ cuts: [-1, 100, 101] })['rgb(255 92 92 / 90%)']).toEqual([[105, 2, 42]]);
  expect(paint({ span: [50, 51] })['rgb(255 181 71 / 32%)'], 'widened about its middle').toEqual([
    [49.5, 14, 40],
  ]);
  const ticks = (window: [number, number]) =>
    paint({ window, isZoomed: true })['#06202b']?.map(([, , height]) => height);
  // Five minutes get a tick each minute, from 4 to 9; the sixth minute is the long one.
  expect(ticks([4 * MINUTE, 9 * MINUTE])).toEqual([9, 9, 16, 9, 9, 9]);
  expect(ticks([0, 50 * MINUTE])).toBeUndefined();
});
