/*
 * Pins down which tips `coachTips` gives, with their scores and order, by changing a few fields of
 * a result that earns none by itself.
 */
import { expect, test } from 'vitest';
import { ruleText } from '#texts/ruletext';
import { setStrings } from '#texts/strings';
import { CLASSES } from '../classes';
import type { RaceResult } from '../types';
import { coachTips } from './tips';

/**
 * Two tacks matter here: with fewer, the fallback would be 'tip_shifts' instead of 'tip_good'.
 */
const clean: RaceResult = {
  ...{ time: 300, raw: 300, place: 1, n: 6, splits: [], vmgBest: 1, tacks: 2, tackLoss: 0 },
  ...{ luff: 0, tight: 0, heel: 0, irons: 0, fouls: 0, penDone: 0, unserved: 0, added: 0 },
  ...{ startDelay: 1, ocs: false, rules: {}, capsizes: 0, auto: false, k42: 0, rolls: 1, tired: 0, tips: [] },
};
const tipsOf = (more: Partial<RaceResult>) =>
  coachTips({ ...clean, ...more }, CLASSES.optimist).map(({ key, score }) => [key, score]);

// In the costliest two, irons weigh 10 × 1.5 = 15 and the late start 9; luffing passes its limit
// of 4 but scores only 5, so it is cut as the third.
test.each<[what: string, result: Partial<RaceResult>, tips: [string, number][]]>([
  ['over the line, not late', { ocs: true, startDelay: 20 }, [['tip_ocs', 40]]],
  ['trim is not held against easy assist', { auto: true, luff: 90, heel: 90, tired: 90 }, [['tip_good', 0]]],
  [
    'the costliest two',
    { luff: 5, irons: 10, startDelay: 9 },
    [
      ['tip_irons', 15],
      ['tip_startLate', 9],
    ],
  ],
  ['few tacks', { tacks: 1 }, [['tip_shifts', 0]]],
])('%s', (_what, result, tips) => {
  expect(tipsOf(result)).toEqual(tips);
});

test('the rule broken most is put into the player’s words', () => {
  // Port stands second but was broken twice, so the order of the keys doesn't decide; 3 fouls × 20
  // give the 60.
  const broken = { ...clean, fouls: 3, rules: { windward: 1, port: 2 } };
  setStrings({ rule_port: 'Bakbord viker' });
  const [tip] = coachTips(broken, CLASSES.optimist, ruleText);
  expect(tip).toEqual({ score: 60, key: 'tip_fouls', vars: { n: 3, rule: 'Bakbord viker' } });
  // Takes the translation away again, so that `ruleText` falls back to its English words.
  setStrings({});
  expect(ruleText('port')).toBe('Port tack gives way to starboard tack');
});
