/*
 * Turns heat reports into aligned plain-text tables: figures for groups of races, a comparison of
 * the levels, and a list of the worst races. The reports are grouped or ranked, reduced to rows of
 * strings, and laid out together with a header row. Averages of nothing come out as NaN here, and
 * several steps rely on that to mark a missing value.
 */
import type { AiLevel } from '#race/sim/types';
import type { BoatReport, Heat, HeatReport } from './sail';

const LEVELS: readonly AiLevel[] = ['easy', 'medium', 'hard'];

/**
 * Also serves as a key: levelTable compares these names to find the same race sailed at other
 * levels, so the name has to hold every field of the heat.
 */
export function heatName({ cls, venue, wind, level, laps, seed }: Heat): string {
  return [cls, venue, wind, level, laps, seed].join('/');
}

/**
 * The order must match the cells that figures returns; the name of the group comes before both.
 */
const HEAD = [
  'Races',
  'Boats',
  'Finish',
  'Fastest',
  'Mean',
  'Slowest',
  'Way',
  'Fouls',
  'Marks',
  'Capsized',
  'Aground',
  'Over early',
  'Wrong way',
  'Rescued',
  'Skipped',
];

/** One row for every group of races that `nameOf` calls the same. */
export function fleetTable(what: string, reports: readonly HeatReport[], nameOf: (heat: Heat) => string) {
  const groups = groupBy(reports, ({ heat }) => nameOf(heat));
  const rows = [...groups].map(([name, group]) => [name, ...figures(group)]);
  return table([[what, ...HEAD], ...rows]);
}

/**
 * Fouls, capsizes and the like are averaged over all boats of the group, times and way over those
 * that finished.
 */
function figures(reports: readonly HeatReport[]): string[] {
  const boats = reports.flatMap((report) => report.boats);
  // Dividing by at least 1 gives 0.00 for a group without boats, where 0 / 0 would give NaN.
  const per = (count: (boat: BoatReport) => number) =>
    (boats.reduce((sum, boat) => sum + count(boat), 0) / (boats.length || 1)).toFixed(2);
  const times = boats.flatMap(({ finished }) => finished ?? []);
  // Way is metres sailed over course length, so 1.20 means a fifth more than the course. A report
  // without a leg has no boats, so its null leg is not reached.
  const lengths = reports.flatMap(({ heat, leg, boats }) =>
    boats.flatMap(({ finished, sailed }) => (finished === null ? [] : sailed / courseLength(heat, leg!))),
  );
  return [
    String(reports.length),
    String(boats.length),
    `${((100 * times.length) / (boats.length || 1)).toFixed(1)}%`,
    clock(Math.min(...times)),
    clock(mean(times)),
    clock(Math.max(...times)),
    mean(lengths).toFixed(2),
    per(foulsOf),
    per(({ rules }) => rules.mark ?? 0),
    per(({ capsizes }) => capsizes),
    per(({ groundings }) => groundings),
    per(({ ocs }) => Number(ocs)),
    per(({ wrongWays }) => wrongWays),
    String(boats.filter(({ rescue }) => rescue > 0).length),
    String(boats.filter(({ rescue }) => rescue > 1).length),
  ];
}

/**
 * With a leg of 400 m, two laps make 2.5 * 2 * 400 = 2000 m and the quick course 2.25 * 400 = 900
 * m.
 */
function courseLength({ laps }: Heat, leg: number): number {
  return leg * (laps === 0 ? 2.25 : 2.5 * laps);
}

function foulsOf({ rules }: BoatReport): number {
  return Object.values(rules).reduce((sum, count) => sum + count, 0);
}

/** Whether a better level sails the same race faster: its share of the races, and how much faster. */
export function levelTable(reports: readonly HeatReport[]): string {
  // Naming every heat as if it were easy puts races that differ in nothing but the level into one
  // group.
  const races = groupBy(reports, ({ heat }) => heatName({ ...heat, level: 'easy' }));
  const rows = [
    ['hard', 'medium'],
    ['medium', 'easy'],
  ].map(([better, worse]) => {
    const gains = [...races.values()].flatMap((group) => {
      const timeOf = (level?: string) => meanTime(group.find(({ heat }) => heat.level === level));
      // Mean times of 540 s against 600 s give 1 - 0.9 = 0.1, so 10% faster. If a level is absent
      // or nobody finished, the gain is NaN and the race is left out.
      const gain = 1 - timeOf(better) / timeOf(worse);
      return Number.isFinite(gain) ? gain : [];
    });
    const wins = gains.filter((gain) => gain > 0).length;
    return [`${better} beats ${worse}`, `${wins} of ${gains.length}`, `${(100 * mean(gains)).toFixed(1)}%`];
  });
  return table([['Levels', 'Races', 'Faster by'], ...rows]);
}

/**
 * Gives NaN for a missing report or a race without finishers, which levelTable filters out.
 */
function meanTime(report: HeatReport | undefined): number {
  return mean((report?.boats ?? []).flatMap(({ finished }) => finished ?? []));
}

/** The races that went worst, by what a spectator would notice. */
export function worstTable(reports: readonly HeatReport[], count: number): string {
  const rows = reports
    .map((report) => ({ report, trouble: troubleOf(report) }))
    .filter(({ trouble }) => trouble > 0)
    .sort((a, b) => b.trouble - a.trouble)
    .slice(0, count)
    .map(({ report: { heat, leg, boats } }) => [
      heatName(heat),
      leg === null ? 'no course' : `${boats.filter(({ finished }) => finished === null).length} lost`,
      boats
        .filter((boat) => boatTrouble(boat) > 0)
        .map(({ id, rescue, groundings, capsizes }) => `${id}:${rescue}/${groundings}/${capsizes}`)
        .join(' '),
    ]);
  return table([['Worst races', 'Boats', 'Boat: rescue / groundings / capsizes'], ...rows]);
}

/**
 * A venue without room for the course weighs as much as ten boats that merely failed to finish.
 */
function troubleOf({ leg, boats }: HeatReport): number {
  return leg === null ? 100 : boats.reduce((sum, boat) => sum + boatTrouble(boat), 0);
}

/**
 * A boat that did not finish, with rescue level 2, one grounding and one capsize, scores 10 + 6 +
 * 1 + 0.5 = 17.5.
 */
function boatTrouble({ finished, rescue, groundings, capsizes }: BoatReport): number {
  return (finished === null ? 10 : 0) + 3 * rescue + groundings + 0.5 * capsizes;
}

/**
 * Without an argument all three levels come back; a word that is none of them gives an empty list.
 */
export function levelsOf(level: string | undefined): readonly AiLevel[] {
  return LEVELS.filter((one) => level === undefined || one === level);
}

/**
 * A Map keeps the order of insertion, so groups come in the order in which their first row
 * appears.
 */
function groupBy<Row>(rows: readonly Row[], nameOf: (row: Row) => string): Map<string, Row[]> {
  const groups = new Map<string, Row[]>();
  for (const row of rows) groups.set(nameOf(row), [...(groups.get(nameOf(row)) ?? []), row]);
  return groups;
}

function mean(values: readonly number[]): number {
  return values.reduce((sum, value) => sum + value, 0) / values.length;
}

/**
 * Rounds down: 754.8 s becomes 12:34. A dash stands for NaN and for the infinities that Math.min
 * and Math.max return when nobody finished.
 */
function clock(seconds: number): string {
  if (!Number.isFinite(seconds)) return '–';
  return `${Math.floor(seconds / 60)}:${String(Math.floor(seconds % 60)).padStart(2, '0')}`;
}

/**
 * The first column is aligned left and the others right, each as wide as its longest cell. The
 * first row sets the number of columns, and no row may have fewer or more.
 */
function table(rows: readonly string[][]): string {
  const widths = rows[0]!.map((_, k) => Math.max(...rows.map((row) => row[k]!.length)));
  return rows
    .map((row) => row.map((cell, k) => (k ? cell.padStart(widths[k]!) : cell.padEnd(widths[k]!))).join('  '))
    .join('\n');
}
