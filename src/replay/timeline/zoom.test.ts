/*
 * Checks the arithmetic behind the timeline's zoom: where a window lies for a given playhead, and
 * which lengths a session offers. A five-minute window in an hour's session is laid once, and the
 * later window cases all start from it.
 */
import { expect, test } from 'vitest';
import { followWindow, offeredZooms, stepZoom } from './zoom';

const MINUTE = 60_000;
const SESSION = [0, 60 * MINUTE] as const;
const FIVE = 5 * MINUTE;

test('the window follows the playhead', () => {
  const window = followWindow(null, 30 * MINUTE, FIVE, ...SESSION);
  expect(window).toEqual([27.5 * MINUTE, 32.5 * MINUTE]);
  const right = window[0] + 0.95 * FIVE;
  // The very same array must come back, as the timeline compares references to tell whether its
  // window moved.
  expect(followWindow(window, right, FIVE, ...SESSION), 'stands still while it need not move').toBe(window);

  // A page turn keeps a tenth of the window, 30 s, before the playhead. More than half a window
  // past the 95 % mark it centres instead: 45 min gives 42.5.
  const cases = [
    ['turns a page past 95 %', right + 1000, right + 1000 - 30_000],
    ['centres after a far seek', 45 * MINUTE, 42.5 * MINUTE],
    ['centres when the playhead goes back out', 27 * MINUTE, 24.5 * MINUTE],
    ['stops at the start', 1000, 0],
    ['stops at the end', 59.9 * MINUTE, 55 * MINUTE],
  ] as const;
  for (const [what, t, from] of cases) {
    expect(followWindow(window, t, FIVE, ...SESSION), what).toEqual([from, from + FIVE]);
  }
  expect(followWindow(window, 0, MINUTE, ...SESSION), 'another length').toEqual([0, MINUTE]);
  expect(followWindow(window, 0, 90 * MINUTE, ...SESSION), 'longer than the session').toEqual(SESSION);
});

test('a session offers only windows shorter than itself, and steps among them', () => {
  const ids = (length: number) => offeredZooms(0, length).map(({ id }) => id);
  expect(ids(MINUTE)).toEqual(['all']);
  expect(ids(20 * MINUTE)).toEqual(['all', '5m', '1m']);

  expect(stepZoom('all', 1, 0, 20 * MINUTE)).toBe('5m');
  expect(stepZoom('1m', 1, 0, 20 * MINUTE)).toBe('1m');
  // From a link made for a longer session.
  expect(stepZoom('30m', 1, 0, 20 * MINUTE)).toBe('5m');
});
