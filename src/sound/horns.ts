type HornPattern = '1short' | '1long' | '2' | '3';

export interface HornTime {
  /** On the clock of whoever sounds it, ms. */
  t: number;
  pattern: HornPattern;
}

/** What was written down of a race, as far as it is heard. Times are epoch ms. */
export interface RaceRecord {
  /** The race committee's own word wins. */
  gun_override_ms?: number | null;
  gun_ms?: number | null;
  /** Where the gun is still to come. */
  start_at_ms?: number | null;
  /** Minutes of the start sequence. */
  seq_min?: number | null;
  horns?: { fire_at_ms?: number | null; test?: boolean | null; pattern?: string | null }[] | null;
  signals?: { kind?: string; t_ms?: number | null }[] | null;
}

/** Each blast's start and length, seconds. */
export const PATTERNS: Readonly<Record<HornPattern, readonly (readonly [start: number, length: number])[]>> =
  {
    '1short': [[0, 0.7]],
    '1long': [[0, 2.2]],
    '2': [
      [0, 0.7],
      [1.1, 0.7],
    ],
    '3': [
      [0, 0.7],
      [1.1, 0.7],
      [2.2, 0.7],
    ],
  };

const SIGNAL_HORN: Readonly<Record<string, HornPattern>> = {
  individual_recall: '1short',
  general_recall: '2',
  postpone: '2',
  abandon: '3',
};

const MINUTE = 60_000;
const USUAL_SEQUENCE = 5;
/** Minutes before the gun at which the preparatory flag goes up. */
const PREPARATORY = 4;
/** A horn so soon after another is the same one, written down twice. */
const SAME_WITHIN_MS = 1500;

export function patternOf(name: string | null | undefined): HornPattern {
  return name && Object.hasOwn(PATTERNS, name) ? (name as HornPattern) : '1short';
}

/** Every horn of a race, by time. */
export function hornTimes(race: RaceRecord | null | undefined): HornTime[] {
  if (!race) return [];
  const recorded = (race.horns ?? []).flatMap(({ fire_at_ms, test, pattern }) =>
    fire_at_ms && !test ? [{ t: fire_at_ms, pattern: patternOf(pattern) }] : [],
  );
  const signals = (race.signals ?? []).flatMap(({ kind = '', t_ms }) =>
    t_ms && Object.hasOwn(SIGNAL_HORN, kind) ? [{ t: t_ms, pattern: SIGNAL_HORN[kind]! }] : [],
  );
  return [...startHorns(race), ...recorded, ...signals]
    .sort((a, b) => a.t - b.t)
    .filter(({ t }, i, all) => i === 0 || t - all[i - 1]!.t > SAME_WITHIN_MS);
}

function startHorns({ gun_override_ms, gun_ms, seq_min }: RaceRecord): HornTime[] {
  const gun = gun_override_ms ?? gun_ms;
  if (!gun) return [];
  const sequence = seq_min || USUAL_SEQUENCE;
  const horns: HornTime[] = [
    { t: gun - sequence * MINUTE, pattern: '1short' },
    { t: gun - MINUTE, pattern: '1long' },
    { t: gun, pattern: '1short' },
  ];
  if (sequence >= PREPARATORY) horns.push({ t: gun - PREPARATORY * MINUTE, pattern: '1short' });
  return horns;
}
