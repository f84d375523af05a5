import type { Race } from '#race/sim/race';
import type { RaceBoat, RollRecord } from '#race/sim/types';
import type { SailorDynamics } from '#world/optimist/types';
import type { CrewMove, Stage } from '../piece';
import type { Crew } from './crew';

/** Seconds between two scoops of a bailer. */
const SCOOP_S = 0.75;
/** A roll tack worse than that is none to look at. */
const LEAST_ROLL = 0.25;

/** What a move does to a sailor's body: seconds, and the speed of the lean outward. */
const MOVES: Record<CrewMove, (body: SailorDynamics) => void> = {
  pump(body) {
    body.pump = 1;
    body.pumpCD = 1;
    body.hikeV += 1.6;
  },
  bail(body) {
    body.pump = 0.6;
    body.hikeV -= 0.8;
    body.glance = 0.5;
  },
  roll(body) {
    body.hikeV += 2.4;
  },
  board(body) {
    body.pump = Math.max(body.pump, 0.5);
    body.hikeV -= 1.4;
    body.glance = 1.8;
  },
};

/** What has been shown of a boat's moves so far. */
interface Seen {
  pumpT: number;
  toScoopS: number;
  roll: RollRecord | null;
}

/** Lets crews pump, bail and roll as the simulation has them do it. */
export function makeMoves({ race, fleet, services }: Stage, crews: ReadonlyMap<string, Crew>) {
  const seen = new Map<string, Seen>();

  function seenOf(id: string): Seen {
    let memo = seen.get(id);
    if (!memo) {
      memo = { pumpT: -1, toScoopS: 0, roll: null };
      seen.set(id, memo);
    }
    return memo;
  }

  function act(id: string, kind: CrewMove): void {
    const move = MOVES[kind];
    const body = fleet.get(id)?.hi?.dyn;
    if (body) move(body);
    for (const { dyn } of crews.get(id)?.near?.mates ?? []) if (dyn) move(dyn);
    const boat = kind === 'bail' && race.boats.find((other) => other.id === id);
    if (!boat) return;
    // A scoop shown at the player's tap is reported by the simulation a moment later: it must not show twice.
    seenOf(id).toScoopS = SCOOP_S;
    services.scoop?.(boat.st);
  }
  services.crewAct = act;

  function follow({ id, kind, st }: RaceBoat, assist: Race['assist'], dt: number): void {
    const memo = seenOf(id);
    const { lastPump, roll } = st;
    if (lastPump && lastPump.t !== memo.pumpT) {
      memo.pumpT = lastPump.t;
      // The page has shown the player's own at the press of the key.
      if (kind !== 'player' || assist !== 'sailor') act(id, 'pump');
    }
    if (st.bailing) {
      memo.toScoopS -= dt;
      if (memo.toScoopS <= 0) act(id, 'bail');
    }
    if (roll?.done && roll !== memo.roll) {
      memo.roll = roll;
      // A roll tack that was given up has no quality of its own: `rollQ` is still that of the one before.
      if (st.rollGain > 0 && (st.rollQ ?? 0) > LEAST_ROLL) act(id, 'roll');
    }
  }

  return {
    frame({ boats, assist }: Race, dt: number): void {
      for (const boat of boats) if (boat.kind !== 'rec') follow(boat, assist, dt);
    },
  };
}
