import { decode } from '#race/sim/ghost';
import type { Race } from '#race/sim/race';
import type { LabelledGhost } from '#race/world/world';
import { t } from '#texts/strings';
import type { Game } from '../game';

/** Whom the player races besides boats: the best and the last race on this course, and a friend's. */
export function ghostsOf({ prefs, ghosts, friend }: Game, race: Race): LabelledGhost[] {
  if (race.mode === 'free') return [];
  const { best, last } = ghosts.get(race.key ?? '') ?? {};
  const found: LabelledGhost[] = [];
  const add = (key: string, code: string) => {
    try {
      found.push({ g: decode(code), label: t(key) });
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
  if (friend && isSameRace) found.push({ g: friend, label: t('ghostFriend') });
  return found;
}
