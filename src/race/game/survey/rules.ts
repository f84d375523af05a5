/** What the survey counts; a signed-in player's saved game carries it from device to device. */
export interface SurveyState {
  /** Races finished. */
  races: number;
  /** Time spent in races, finished or not. */
  ms: number;
  /** The races at which the player chose "Not now". */
  notNowAt: number | null;
  /** Shown once more after that. */
  askedAgain: boolean;
  /** Answered, or never to be shown again. */
  done: boolean;
}

/** By question number, the options chosen. */
export type Answers = Partial<Record<number, readonly number[]>>;

const RACES = 3;
const PLAY_MS = 15 * 60_000;
/** Races between "Not now" and the second and last time. */
const AGAIN_AFTER = 5;

export function newState(): SurveyState {
  return { races: 0, ms: 0, notNowAt: null, askedAgain: false, done: false };
}

/** Whether the player has sailed enough to be asked. `stopped`: this device was told not to. */
export function due({ races, ms, notNowAt, askedAgain, done }: SurveyState, stopped: boolean): boolean {
  if (stopped || done) return false;
  if (notNowAt !== null) return !askedAgain && races >= notNowAt + AGAIN_AFTER;
  return races >= RACES || ms >= PLAY_MS;
}

/** Joins what a saved game says, whatever its form, into this visit's counters. */
export function restoreInto(state: SurveyState, saved: unknown): void {
  if (typeof saved !== 'object' || saved === null) return;
  const { races, ms, notNowAt, askedAgain, done } = saved as Partial<Record<keyof SurveyState, unknown>>;
  state.races = Math.max(state.races, count(races));
  state.ms = Math.max(state.ms, count(ms));
  if (notNowAt !== null && notNowAt !== undefined) state.notNowAt = count(notNowAt);
  if (askedAgain === true) state.askedAgain = true;
  if (done === true) state.done = true;
}

/** The survey's last line: players who want to sail for real, or to learn more, are told to ask a club or coach. */
export function endLine(answers: Answers): 'parent' | null {
  const wanted = answers[2] ?? [];
  const hasSailed = (answers[1]?.[0] ?? 0) >= 1;
  const wantsMore = wanted.includes(2) || wanted.includes(3) || (wanted.includes(1) && hasSailed);
  return wantsMore ? 'parent' : null;
}

function count(value: unknown): number {
  return typeof value === 'number' && Number.isFinite(value) && value >= 0 ? value : 0;
}
