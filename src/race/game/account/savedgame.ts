import { isRecord } from '#base/checks';
import { decode, type GhostEntry } from '#race/sim/ghost';
import { type GamePrefs, soundPrefs } from '../prefs';
import { newState, restoreInto, type SurveyState } from '../survey/rules';

/** The choices that follow a player to every device; the others belong to the device. */
const PREF_KEYS = [
  'mode',
  'cls',
  'venue',
  'ai',
  'level',
  'len',
  'laps',
  'seq',
  'assist',
  'hull',
  'accent',
  'sail',
  'layers',
  'tilt',
  'cam',
  'ghostBest',
  'ghostLast',
  'sound',
  'learned',
] as const satisfies (keyof GamePrefs)[];

export type Choices = Partial<Pick<GamePrefs, (typeof PREF_KEYS)[number]>>;
export type Courses = Readonly<Record<string, GhostEntry>>;
/** The best time of each course, s. */
export type Times = Readonly<Record<string, number>>;

/** What the relay keeps of a player. */
export interface SavedGame {
  v: number;
  prefs: Choices & { seen: true };
  /** By ghost key, the oldest course first. */
  ghosts: Record<string, SavedCourse>;
  survey?: SurveyState;
}

interface SavedCourse {
  bestTime: number;
  best?: string;
}

export const VERSION = 1;
/** Characters; the relay takes a little more. */
const LARGEST = 60_000;
/** What a ghost adds to its course besides its code. */
const GHOST_FRAME = 12;

export function choicesOf(prefs: Choices): Choices {
  return Object.fromEntries(
    PREF_KEYS.flatMap((key) => (prefs[key] === undefined ? [] : [[key, prefs[key]]])),
  );
}

/** All that fits: the newest courses' times first, then the newest ghosts. */
export function makeBlob(prefs: Choices, courses: Courses, survey?: SurveyState, limit = LARGEST): SavedGame {
  const game = { v: VERSION, prefs: { ...choicesOf(prefs), seen: true as const }, ghosts: {}, survey };
  let room = limit - JSON.stringify(game).length;
  const takes = (length: number) => {
    if (length > room) return false;
    room -= length;
    return true;
  };
  const kept: [string, SavedCourse][] = [];
  const newest = Object.entries(courses).reverse();
  for (const [key, entry] of newest) {
    const bestTime = timeOf(entry?.bestTime);
    if (bestTime === Number.POSITIVE_INFINITY) continue;
    const course = { bestTime };
    if (takes(JSON.stringify({ [key]: course }).length)) kept.push([key, course]);
  }
  for (const [key, course] of kept) {
    const { best } = courses[key]!;
    if (typeof best === 'string' && best && takes(best.length + GHOST_FRAME)) course.best = best;
  }
  return { ...game, ghosts: Object.fromEntries(kept.reverse()) };
}

/** The player's choices: the account's, but for those that were made here since `before`. */
export function mergeChoices(saved: unknown, own: Choices, before: Choices): Choices {
  const theirs = soundPrefs(saved) as Choices;
  const isNew = (key: (typeof PREF_KEYS)[number]) => JSON.stringify(own[key]) !== JSON.stringify(before[key]);
  const followed = PREF_KEYS.filter((key) => theirs[key] !== undefined && !isNew(key));
  const merged = { ...choicesOf(own), ...Object.fromEntries(followed.map((key) => [key, theirs[key]])) };
  // What was learned once stays learned.
  return own.learned || theirs.learned ? { ...merged, learned: true } : merged;
}

/** Every course that either side knows, with the best time and the fastest ghost of both. */
export function mergeCourses(saved: unknown, own: Courses): Record<string, GhostEntry> {
  const theirs = new Map(
    Object.entries(isRecord(saved) ? saved : {}).flatMap(([key, entry]) => {
      const { bestTime, best } = isRecord(entry) ? entry : {};
      if (timeOf(bestTime) === Number.POSITIVE_INFINITY) return [];
      return [[key, { bestTime, best } as SavedCourse]];
    }),
  );
  const fresh = [...theirs].filter(([key]) => !Object.hasOwn(own, key));
  return Object.fromEntries([
    // A full device forgets its first courses first. The account still has these.
    ...fresh.map(([key, course]) => [key, join({}, course)]),
    ...Object.entries(own).map(([key, entry]) => {
      const course = theirs.get(key);
      return [key, course ? join(entry, course) : entry];
    }),
  ]);
}

export function timesOf(courses: Courses): Times {
  return Object.fromEntries(
    Object.entries(courses).map(([key, entry]) => [key, timeOf(entry?.bestTime)] as const),
  );
}

/** The courses that were first sailed, or sailed faster, after these times. */
export function sailedSince(times: Times, courses: Courses): Courses {
  const isNew = ([key, entry]: [string, GhostEntry]) => timeOf(entry?.bestTime) < timeOf(times[key]);
  return Object.fromEntries(Object.entries(courses).filter(isNew));
}

export function mergeSurvey(saved: unknown, own?: SurveyState): SurveyState | undefined {
  if (!isRecord(saved)) return own;
  const state = newState();
  restoreInto(state, saved);
  restoreInto(state, own);
  return state;
}

function join(own: GhostEntry, { bestTime, best }: SavedCourse): GhostEntry {
  const joined = { ...own, bestTime: Math.min(timeOf(own?.bestTime), bestTime) };
  // A time may have come without its ghost, so the ghosts are compared by themselves.
  if (best && best !== own?.best && finishOf(best) < finishOf(own?.best)) joined.best = best;
  return joined;
}

/** The race time in a ghost's code; infinite when it can't be read or did not finish. */
function finishOf(code: unknown): number {
  try {
    return timeOf(decode(code).finish);
  } catch {
    return Number.POSITIVE_INFINITY;
  }
}

function timeOf(value: unknown): number {
  return typeof value === 'number' && value > 0 ? value : Number.POSITIVE_INFINITY;
}
