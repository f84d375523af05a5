import { legTarget } from '#race/sim/course';
import { decode } from '#race/sim/ghost';
import type { Race } from '#race/sim/race';
import type { Ghost } from '#race/sim/types';
import type { LabelledGhost } from '#race/world/world';
import { t } from '#texts/strings';
import type { Game } from '../game';

/** A ghost's last sample may lie so far from the line that it finished at, metres. */
const PAST_LINE = 15;

/** Whom the player races besides boats: the best and the last race on this course, and a friend's. */
export function ghostsOf({ prefs, ghosts, friend }: Game, race: Race): LabelledGhost[] {
  if (race.mode === 'free') return [];
  const { best, last } = ghosts.get(race.key ?? '') ?? {};
  const found: LabelledGhost[] = [];
  const add = (key: string, code: string) => {
    try {
      const ghost = decode(code);
      if (fits(race, ghost)) found.push({ g: ghost, label: t(key) });
    } catch {
      // Written by another version, or damaged: the race goes without it.
    }
  };
  if (best && prefs.ghostBest) add('ghostBest', best);
  if (last && prefs.ghostLast && last !== best) add('ghostLast', last);
  const isSameRace =
    friend?.seed === race.seed &&
    friend.cls === race.cls.id &&
    friend.venue === race.options.venue &&
    (friend.wind ?? null) === race.windParams;
  if (friend && isSameRace && fits(race, friend)) found.push({ g: friend, label: t('ghostFriend') });
  return found;
}

/** False for a ghost of the same race that finished elsewhere: once a place is drawn anew, its seeds lay other courses. */
function fits({ course }: Race, { laps, x, z }: Ghost): boolean {
  if (laps !== course.lapCode) return true;
  const end = legTarget(course, course.legs.length - 1);
  if (!end || !x.length) return false;
  return Math.hypot(x.at(-1)! - end.x, z.at(-1)! - end.z) < course.lineM / 2 + PAST_LINE;
}
