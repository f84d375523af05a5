import type { RosterEntry } from '#session/types';

type HasData = (id: string) => boolean;

export interface FirstBoat {
  mine: RosterEntry;
  /** The boat that the address asks for, when there is one. */
  asked: RosterEntry | null;
  /** Nobody asked for a boat, and the coach's is there to watch from. */
  isCoach: boolean;
}

/** The viewer's boat at the start; the roster is not empty. */
export function firstBoat(
  roster: readonly RosterEntry[],
  hasData: HasData,
  { inBoat, boat }: { inBoat: string; boat: string },
): FirstBoat {
  const asked = roster.find(({ id }) => id === inBoat) ?? roster.find(({ id }) => id === boat) ?? null;
  const present = roster.filter(({ id }) => hasData(id));
  const pool = present.length ? present : roster;
  if (asked && pool.includes(asked)) return { mine: asked, asked, isCoach: false };
  const coach = asked ? undefined : present.find(isCoachBoat);
  const mine = coach ?? mostPhotographed(pool) ?? pool.find(({ role }) => role === 'sailor') ?? pool[0]!;
  return { mine, asked, isCoach: mine === coach };
}

function isCoachBoat({ role, boatType }: RosterEntry): boolean {
  return role === 'coach' || boatType === 'motorboat';
}

function mostPhotographed(pool: readonly RosterEntry[]): RosterEntry | undefined {
  const most = Math.max(...pool.map(({ photos }) => photos));
  return most > 0 ? pool.find(({ photos }) => photos === most) : undefined;
}
