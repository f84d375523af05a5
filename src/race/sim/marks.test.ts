/*
 * Checks how the robotic marks are chosen and launched, how one of them motors to its station and
 * holds it, and how a race moves its course marks along with them. The `one mark` tests drive the
 * motion functions with a clock of their own, the `in a race` ones step a whole `Race`. Marks and
 * races change in place, so `make` and `race` build fresh ones, and a layout to be compared later
 * is cloned first.
 */
import { describe, expect, test } from 'vitest';
import { angDiff } from '#base/geo';
import { across } from './course';
import { autoMarkSimTo, autoMarkStep, autoMarkT0, makeAutoMark } from './marks/motion';
import { autoMarkLaunch, planAutoMarks } from './marks/plan';
import { Race } from './race';
import type { RaceOptions, WindField } from './types';
import { openWater } from './watermap';
import { makeWind } from './wind';

const WIND = { twd: 40, tws: 5, gust: 0 };
const station = { x: 10, z: -20 };
const race = (more: Partial<RaceOptions> = {}) =>
  new Race({ venue: 'trakai', map: openWater(600), seed: 7, windParams: '300,10,n,n', nAI: 0, ...more });

test('the windward mark and one more are robotic, launched outside the course on their own side', () => {
  const { course } = race();
  const seconds = new Set<string>();
  for (let seed = 0; seed < 40; seed++) {
    const ids = planAutoMarks(course, seed);
    expect([ids.length, ids[0]]).toEqual([2, 'W']);
    seconds.add(ids[1]!);
    for (const id of ['G1', 'G2', 'pin']) {
      const { x, z } = autoMarkLaunch(course, id, seed);
      const at = across(course, course.marks[id]!.x, course.marks[id]!.z);
      // The sign of the mark's own offset makes outward positive on either side: from -40 to -110
      // is -70, times -1 is 70. A mark on the axis itself would give 0 and fail.
      const out = (across(course, x, z) - at) * Math.sign(at);
      expect(out).toBeGreaterThanOrEqual(60);
      expect(out).toBeLessThanOrEqual(90);
    }
  }
  expect([...seconds].sort()).toEqual(['G1', 'G2', 'pin']);
  expect(planAutoMarks({ marks: { W: course.marks['W']! } }, 1)).toEqual(['W']);
});

describe('one mark', () => {
  const make = () => {
    const mark = makeAutoMark('W', station, 5, 0, { x: 80, z: 10 });
    // The start time depends on the cruising speed drawn in `makeAutoMark`, so it can only be set
    // afterwards. About 76 m at 2 to 2.5 m/s puts it some 43 to 52 s before 0.
    mark.t0 = autoMarkT0(mark, 0);
    return mark;
  };
  const offset = ({ x, z }: { x: number; z: number }) => Math.hypot(x - station.x, z - station.z);

  test('waits, is on station in time, and holds it with its bow into the wind', () => {
    const mark = make();
    autoMarkStep(mark, mark.t0 - 1, 0.1, WIND);
    expect(mark).toMatchObject({ state: 'idle', x: 80, z: 10, thrust: 0 });
    // Continues from the time that the step above left in `mark.t`, one second before the start.
    autoMarkSimTo(mark, 0, WIND);
    expect(mark.state).toBe('holding');
    let farthest = 0;
    let corrected = 0;
    for (let t = 10; t < 300; t += 0.1) {
      autoMarkStep(mark, t, 0.1, WIND);
      farthest = Math.max(farthest, offset(mark));
      if (mark.hot) corrected++;
    }
    // Corrections begin beyond 0.15 m, so the mark must drift that far before `hot` can be set.
    expect(farthest).toBeGreaterThan(0.15);
    expect(farthest).toBeLessThan(0.5);
    expect(corrected).toBeGreaterThan(0);
    expect(Math.abs(angDiff(mark.hdg, WIND.twd))).toBeLessThan(1);
  });

  test('makes up for a long pause by five seconds at most', () => {
    const [paused, stepped] = [make(), make()];
    // Both calls end at the same `t`, so the clock and the light agree too, and only the cap on
    // `dt` can make the marks equal.
    autoMarkStep(paused, 0, 60, WIND);
    autoMarkStep(stepped, 0, 5, WIND);
    expect(paused).toEqual(stepped);
    expect(stepped.x).toBeLessThan(75);
  });

  test('flashes once a second, before the gun as after it', () => {
    const mark = make();
    for (const from of [-20, 20]) {
      let lit = 0;
      // With `dt` 0 the mark does not move and only its light is sampled: 100 samples a second, of
      // which about 15 are lit, over ten seconds.
      for (let n = 0; n < 1000; n++) if (autoMarkStep(mark, from + n / 100, 0, WIND).blink) lit++;
      expect(lit / 1000).toBeCloseTo(0.15, 2);
    }
  });
});

describe('in a race', () => {
  test('the course’s marks, and what hulls meet, follow the robotic ones from shortly before the gun', () => {
    const it = race();
    const laid = structuredClone(it.course.marks);
    // Stops just short of -2, after which the course's marks start to follow.
    while (it.t < -2.1) it.step();
    expect(it.course.marks).toEqual(laid);
    while (it.t < 30) it.step();
    for (const { id, x, z } of it.autoMarks) {
      expect(it.course.marks[id]).toMatchObject({ x, z });
      expect(it.markList().find((mark) => mark.id === id)).toMatchObject({ x, z, r: 0.6, auto: true });
      expect(Math.hypot(x - laid[id]!.x, z - laid[id]!.z)).toBeLessThan(0.6);
    }
    it.reset();
    expect(it.course.marks).toEqual(laid);
    expect(race({ mode: 'free' }).autoIds).toEqual(['W']);
  });

  /** The wind stands still, but for the shift that comes while the leader is under way. */
  function shifted(by: number, more: Partial<RaceOptions> = {}) {
    const base = makeWind(1, { twd: 300, tws: 5 });
    const at: WindField['at'] = (_x, _z, t, result = { twd: 0, tws: 0, gust: 0 }) =>
      Object.assign(result, { twd: t > 10 ? 300 + by : 300, tws: 5, gust: 0 });
    const it = race({ wind: { ...base, at }, laps: 2, ...more });
    // Puts the clock past the shift at 10 s; leg 3 below then satisfies the check for a leader who
    // has been through the gate.
    it.t = 20;
    Object.assign(it.me.p, { leg: 3, started: 1, gunSeen: true });
    it.drain();
    it.step();
    // The wind is checked when the step count is a multiple of 30, so the loop ends one past it.
    while (it.n % 30 !== 1) it.step();
    return { it, moved: it.drain().filter(({ kind }) => kind === 'markMoved') };
  }

  test.each([
    ['a shift', 7.5, {}, [8]],
    ['a shift to the left', -7.5, {}, [-7]],
    ['a small one', 6.9, {}, []],
    ['one lap', 20, { laps: 1 }, []],
    ['several screens', 20, { live: {} }, []],
  ])('the windward mark moves to the new wind: %s', (_, by, more, shifts) => {
    const { it, moved } = shifted(by, more);
    // `Math.round` takes halves upward, hence 8 for 7.5 but -7 for -7.5.
    expect(moved.map(({ shift }) => shift)).toEqual(shifts);
    if (shifts.length === 0) return;
    for (let n = 0; n < 60 * 60; n++) it.step();
    const { origin, marks, L } = it.course;
    const { x, z } = marks['W']!;
    const angle = ((300 + by) * Math.PI) / 180;
    // The new station lies `L` from the origin towards the wind, with z growing southward: for
    // 307.5° that is about -0.79 L in x and -0.61 L in z.
    expect(Math.hypot(x - origin.x - L * Math.sin(angle), z - origin.z + L * Math.cos(angle))).toBeLessThan(
      0.6,
    );
  });
});
