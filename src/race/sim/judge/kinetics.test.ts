/*
 * Runs `kineticsStep` over scripted seconds of sailing and compares what it reports with short
 * strings such as `3 pump 1`: the rounded second, the breach and its running number. Each script
 * is a function of time that returns the controls and any boat state to lay over the default boat.
 */
import { describe, expect, test } from 'vitest';
import { makeBoat } from '../physics';
import type { BoatState } from '../types';
import { type KineticsControls, kineticsStep, makeKinetics } from './kinetics';

const DT = 1 / 60;

interface Moment extends KineticsControls {
  /** The pump pressed now starts a surf; null when the boat does not take it. */
  starts?: boolean | null;
  /**
   * Fields laid over the boat stay there in later steps until a script sets them again.
   */
  st?: Partial<BoatState>;
}

/** What the judge says, and when, while a boat sails by `at` for so many seconds. */
function judge(seconds: number, at: (t: number, step: number) => Moment): string[] {
  const kin = makeKinetics();
  const st = { ...makeBoat(0, 0, 90, 3), twa: 90 };
  const said: string[] = [];
  for (let n = 0; n < seconds * 60; n++) {
    const t = n * DT;
    const { starts, st: more, ...controls } = at(t, n);
    // The boat's clock is set from the same `t` as `lastPump`, because a pump counts only when the
    // two times are equal.
    Object.assign(st, { t }, more);
    if (controls.pump && typeof starts === 'boolean') st.lastPump = { t, starts };
    const verdict = kineticsStep(kin, st, controls, t);
    if (verdict?.kind === 'pumpOk') said.push(`${Math.round(t)} ok`);
    if (verdict?.kind === 'breach') said.push(`${Math.round(t)} ${verdict.what} ${verdict.n}`);
  }
  return said;
}

const pumpsAt = (times: number[], starts: boolean | null) => (_: number, n: number) =>
  times.some((t) => Math.round(t * 60) === n) ? { pump: true, starts } : {};

describe('pumping', () => {
  // A pump 2.5 s after the last legal one is legal again, since the limit is 2.4 s. Pumps 11 s
  // apart never share the 10 s window. In the last row the breach at 2 s starts a pause of 8 s, so
  // the pair at 6 and 7 s goes unreported; both are still in the window at 12 s, when the next
  // pump brings breach 2.
  test.each([
    ['one for each wave', [1, 3.5, 6], true, ['1 ok', '4 ok', '6 ok']],
    ['two more on the same wave', [1, 3, 3.3], true, ['1 ok', '3 pump 1']],
    ['two without a wave', [1, 9], false, ['9 pump 1']],
    ['seldom', [1, 12, 23], false, []],
    ['where a pump does nothing', [1, 2, 3, 4], null, []],
    ['again too soon to be called, then again', [1, 2, 6, 7, 12], false, ['2 pump 1', '12 pump 2']],
  ])('%s', (_, times, starts, said) => {
    expect(judge(25, pumpsAt(times, starts))).toEqual(said);
  });
});

describe('rocking', () => {
  // The body goes out at 1 s and then changes sides every 0.8 s, so swings count at 1.6, 2.4, 3.2
  // and 4 s.
  const rock = (t: number) => ({ hike: t < 1 ? 0 : Math.floor(t / 0.8) % 2 });
  test('four swings are a breach, unless they roll the boat through a tack', () => {
    expect(judge(5, rock)).toEqual(['4 rock 1']);
    expect(judge(5, (t) => ({ ...rock(t), st: { lastCross: 2.5 } }))).toEqual([]);
    expect(judge(20, (t) => ({ hike: Math.floor(t / 1.5) % 2 }))).toEqual([]);
  });

  test('a body that answers the heel steadies the boat, one that goes with it rolls it', () => {
    // With the wind angle positive, negative heel is to leeward. At 10 the boat heels to leeward
    // whenever the body is out, so no swing counts; at -10 each one does.
    const heeled = (leeward: number) => (t: number) => {
      const { hike } = rock(t);
      return { hike, st: { awa: 60, heel: hike ? -leeward : leeward } };
    };
    expect(judge(5, heeled(10))).toEqual([]);
    expect(judge(5, heeled(-10))).toEqual(['4 rock 1']);
  });
});

describe('sculling', () => {
  // Full helm changes side every 0.4 s. The first reversal counted is at 0.8 s and the sixth at
  // 2.8 s, which rounds to 3.
  const wag = (t: number) => ({ rudder: Math.floor(t / 0.4) % 2 ? 1 : -1 });
  test.each([
    ['with the heading held', {}, ['3 scull 1']],
    ['in irons', { irons: true }, []],
    ['to bear away from a stop', { twa: -40, v: 0.5 }, []],
    ['close to the wind at speed', { twa: -40, v: 1.5 }, ['3 scull 1']],
  ])('%s', (_, st, said) => {
    expect(judge(4, (t) => ({ ...wag(t), st }))).toEqual(said);
  });

  test('strokes that turn the boat are steering, also across north', () => {
    // When the sixth stroke falls at 2.8 s, 30° a second has turned the boat 84°, past the spread
    // of 50°, but 8° a second only about 22°.
    const turning = (rate: number) => (t: number) => ({ ...wag(t), st: { hdg: (350 + rate * t) % 360 } });
    expect(judge(4, turning(30))).toEqual([]);
    expect(judge(4, turning(8))).toEqual(['3 scull 1']);
  });
});

// With time standing still no heading grows old, so only the bound of 60 × 3 + 1 = 181 entries
// holds the list down.
test('a held clock does not make the memory grow', () => {
  const kin = makeKinetics();
  const st = makeBoat(0, 0, 0, 2);
  for (let n = 0; n < 5000; n++) kineticsStep(kin, st, {}, -30);
  expect(kin.hdgs.length).toBeLessThan(200);
});
