/*
 * Checks the path from a raw debrief answer to the facts in words, then the choice of manoeuvres
 * for a clip and a playhead, and the stepping between boats.
 */
import { expect, test } from 'vitest';
import { makeUnits } from '#base/units';
import { boatBeside } from './boats';
import { parseDebrief } from './debrief';
import { type ClipManoeuvre, manoeuvreAt, manoeuvresIn } from './manoeuvres';
import { factsOf } from './words';

const knots = makeUnits('kn');
const at = (t: number, more: Partial<ClipManoeuvre> = {}): ClipManoeuvre => ({
  t,
  kind: 'tack',
  lossM: null,
  ...more,
});

test('a debrief tells in order what is known, and no more', () => {
  // Retention 0.5 of an approach at 6 kn gives the 3.0 kn expected below.
  const measured = { censored: false, recovery_s: 6.2, retention: 0.5, pre_kn: 6 };
  const list = [
    { t_ms: 9000, kind: 'tack', loss_m: 4.14, metrics: measured },
    { t_ms: 3000, kind: 'spin', loss_m: null, metrics: { ...measured, censored: true, pre_kn: null } },
    { t_ms: null, kind: 'tack' },
    null,
  ];
  const report = parseDebrief({ boats: { a: { tacks: { list } }, b: { tacks: {} }, c: null } });
  const found = report.get('a')!.map((one) => [one.t, one.kind, ...factsOf(one, knots)]);
  expect(found).toEqual([
    [3000, 'turn'],
    [9000, 'tack', '6.2 s', 'lost 4.1 m', 'min speed 3.0 kn'],
  ]);
  expect([...report.keys()]).toEqual(['a']);
  expect([null, 'no', { boats: [] }].map((answer) => parseDebrief(answer).size)).toEqual([0, 0, 0]);
});

test.each([
  [0.04, 'lost 0 m'],
  [12.6, 'lost 13 m'],
  [1234, 'lost 1.2 km'],
])('%d metres read "%s"', (lossM, text) => expect(factsOf(at(0, { lossM }), knots)).toEqual([text]));

test('a clip shows the manoeuvres that reach into it, and the one at the playhead', () => {
  const clip = { t0_ms: 100_000, dur_s: 10 };
  // The clip runs from 100,000 to 110,000. The first ends at 99,000 by the usual 8 s and the third
  // at 98,000 by its own length, both too early; the last begins at 110,500, too late.
  const all = [at(91_000), at(93_000), at(97_000, { lastsMs: 1000 }), at(104_000), at(111_500), at(112_500)];
  const shown = manoeuvresIn(all, clip);
  expect(shown.map(({ t }) => t)).toEqual([93_000, 104_000, 111_500]);

  const focus = (t: number) => {
    const found = manoeuvreAt(shown, t);
    return [found?.manoeuvre.t, found?.isUnderWay];
  };
  expect(focus(110_000)).toEqual([111_500, true]);
  // Between two: the one at 93,000 ended at 101,000 and the next begins at 102,000, so the nearer
  // moment is taken.
  expect(focus(101_800)).toEqual([104_000, false]);
  // Both are 20 s away; a tie goes to the earlier.
  expect(manoeuvreAt([at(0), at(40_000)], 20_000)).toMatchObject({ manoeuvre: { t: 0 }, isUnderWay: false });
  expect(manoeuvreAt([], 0)).toBeNull();
});

test('boats are stepped through around the ends of their list', () => {
  const boats = ['a', 'b', 'c'];
  // A boat missing from the list enters at its end when stepping back.
  const steps = [boatBeside(boats, 'c', 1), boatBeside(boats, 'a', -1), boatBeside(boats, 'gone', -1)];
  expect(steps).toEqual(['a', 'c', 'c']);
  expect(boatBeside([], 'a', 1)).toBeNull();
});
