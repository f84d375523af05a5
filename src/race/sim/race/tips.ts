import type { BoatClass, CoachTip, RaceResult, RuleKey, RuleText } from '../types';

const MOST_TIPS = 2;

/** What counts as a loss worth a tip, in seconds unless it says otherwise, and how much a loss weighs. */
const LOSS = {
  ocsScore: 40,
  startDelay: 6,
  trim: 4,
  heel: 5,
  irons: 3,
  ironsWeight: 1.5,
  tired: 15,
  tiredWeight: 0.5,
  /** Tacks from which their cost is looked at, and the hull lengths each may cost. */
  tacks: 3,
  tackHulls: 2.5,
  leastSpeed: 0.5,
  manyTacks: 12,
  tackWeight: 2,
  k42Weight: 25,
  /** Tacks without a single roll, in a class that gains from rolling. */
  unrolled: 4,
  rollGain: 0.5,
  rollScore: 6,
  foulWeight: 20,
};

/**
 * What to learn from a race, the costliest mistake first: one or two tips. `ruleText` words the rule that was
 * broken most.
 */
export function coachTips(
  result: Omit<RaceResult, 'tips'>,
  cls: BoatClass,
  ruleText: RuleText = (rule) => rule,
): CoachTip[] {
  const tips: CoachTip[] = [];
  const add = (when: boolean, score: number, key: string, vars?: CoachTip['vars']) => {
    if (when) tips.push({ score, key, ...(vars && { vars }) });
  };
  const { ocs, startDelay, luff, tight, heel, irons, tacks, tackLoss, k42, tired, fouls } = result;
  const late = startDelay ?? 0;
  const ownTrim = !result.auto;
  const perTack = tacks / Math.max(LOSS.leastSpeed, cls.refSpeed);
  const unrolled = tacks >= LOSS.unrolled && result.rolls === 0 && (cls.roll?.gain ?? 0) > LOSS.rollGain;

  add(ocs, LOSS.ocsScore, 'tip_ocs');
  add(!ocs && late > LOSS.startDelay, late, 'tip_startLate', { s: Math.round(late) });
  add(ownTrim && luff > LOSS.trim, luff, 'tip_luff', { s: Math.round(luff) });
  add(ownTrim && tight > LOSS.trim, tight, 'tip_tight', { s: Math.round(tight) });
  add(ownTrim && heel > LOSS.heel, heel, 'tip_heel');
  add(irons > LOSS.irons, LOSS.ironsWeight * irons, 'tip_irons', { s: Math.round(irons) });
  add(tacks > LOSS.tacks && tackLoss > LOSS.tackHulls * cls.length, tackLoss * perTack, 'tip_tackLoss', {
    m: Math.round(tackLoss),
  });
  add(tacks > LOSS.manyTacks, LOSS.tackWeight * tacks, 'tip_manyTacks', { n: tacks });
  add(k42 > 0, LOSS.k42Weight * k42, 'tip_k42');
  add(ownTrim && tired > LOSS.tired, LOSS.tiredWeight * tired, 'tip_stamina');
  add(unrolled, LOSS.rollScore, 'tip_roll');
  if (fouls > 0) {
    const rule = ruleText(mostBroken(result.rules));
    add(true, LOSS.foulWeight * fouls, 'tip_fouls', { n: fouls, rule });
  }

  if (tips.length === 0) return [{ score: 0, key: tacks < 2 ? 'tip_shifts' : 'tip_good' }];
  return tips.sort((one, other) => other.score - one.score).slice(0, MOST_TIPS);
}

/** The one counted first when several are equal. */
function mostBroken(rules: RaceResult['rules']): RuleKey {
  const counts = Object.entries(rules) as [RuleKey, number][];
  return counts.reduce((most, row) => (row[1] > most[1] ? row : most), counts[0] ?? ['port', 0])[0];
}
