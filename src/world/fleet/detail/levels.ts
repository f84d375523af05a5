import { type FleetBoat, HIGH, type Level, LOW, MID } from '../types';

/** The length on screen that earns a level, CSS px. */
const PX_HIGH = 64;
const PX_HIGH_MINE = 12;
const PX_MID = 9;
/** A boat keeps its level down to this share of that length. */
const HOLD = 0.75;
/** So that boats do not swap places in the budget over a few pixels. */
const BONUS = { [LOW]: 1, [MID]: 1.25, [HIGH]: 1.5 };

type Ranked = Pick<FleetBoat, 'px' | 'mine' | 'lvl' | 'rank'>;

/** Sorts by who comes first for detail: my boat, then the longest on screen. */
export function rankBoats(boats: Ranked[]): void {
  for (const b of boats) b.rank = b.mine ? Infinity : b.px * BONUS[b.lvl];
  boats.sort(byRank);
}

/** Hands out the levels of a budget to ranked boats. */
export function assignLevels<T extends Ranked>(
  ranked: readonly T[],
  budget: { hi: number; mid: number },
  assign: (b: T, level: Level) => void,
): void {
  let { hi, mid } = budget;
  for (const b of ranked) {
    const forHigh = (b.mine ? PX_HIGH_MINE : PX_HIGH) * (b.lvl === HIGH ? HOLD : 1);
    const forMid = PX_MID * (b.lvl > LOW ? HOLD : 1);
    if (hi > 0 && b.px >= forHigh) {
      hi--;
      assign(b, HIGH);
    } else if (mid > 0 && b.px >= forMid) {
      mid--;
      assign(b, MID);
    } else {
      assign(b, LOW);
    }
  }
}

function byRank(a: Ranked, b: Ranked): number {
  return a.rank === b.rank ? 0 : b.rank - a.rank;
}
