import { CLASS_IDS } from '#race/sim/classes';
import type { ClassId } from '#race/sim/types';
import { looksLikeDevice, sailPrint } from '#session/roster/boatnames';
import type { BoatRole, ModelKey, RosterEntry } from '#session/types';

/** A session's boats by the part they play in the game. */
export interface RosterSplit {
  /** Those that sail. */
  fleet: RosterEntry[];
  /** Drawn, but in nobody's way. */
  scenery: RosterEntry[];
  /** Left out: coaches, stations on shore and sailors that nobody asked for. */
  left: RosterEntry[];
}

const LEFT_OUT: readonly BoatRole[] = ['coach', 'station'];
const SCENERY: readonly BoatRole[] = ['committee', 'buoy'];

const CLASS_OF: Partial<Record<ModelKey, ClassId>> = {
  optimist: 'optimist',
  ilca: 'ilca',
  keelboat: 'platu',
};

/** `only`: the sailors wanted, by id; all of them for none. */
export function splitRoster(roster: readonly RosterEntry[], only?: readonly string[] | null): RosterSplit {
  const split: RosterSplit = { fleet: [], scenery: [], left: [] };
  for (const row of roster) {
    if (LEFT_OUT.includes(row.role)) split.left.push(row);
    else if (SCENERY.includes(row.role)) split.scenery.push(row);
    else if (!only?.length || only.includes(row.id)) split.fleet.push(row);
    else split.left.push(row);
  }
  return split;
}

/** The class that most of the fleet sails; of equals the smaller boat. */
export function fleetClass(fleet: readonly Pick<RosterEntry, 'model'>[]): ClassId {
  const count = (id: ClassId) => fleet.filter(({ model }) => (CLASS_OF[model] ?? 'optimist') === id).length;
  return CLASS_IDS.reduce((best, id) => (count(id) > count(best) ? id : best));
}

/** A name that may be shown: never the handle that a phone gave itself. `place` counts from 1. */
export function publicName(
  { name, sail }: Pick<RosterEntry, 'name' | 'sail'>,
  place: number,
  nameless: (place: number) => string = (n) => `Boat ${n}`,
): string {
  const given = name.trim();
  if (given && !looksLikeDevice(given)) return given;
  const number = sail.trim();
  if (number && !looksLikeDevice(number)) return /^\d+$/.test(number) ? `Nr ${number}` : number;
  const print = sailPrint({ name: '', sail });
  return print.number ? `${print.nation} ${print.number}`.trim() : nameless(place);
}

/** Cut for the list of positions. */
export function shortName(name: string, most = 14): string {
  const text = name.trim();
  return text.length > most ? `${text.slice(0, most - 1)}…` : text;
}
