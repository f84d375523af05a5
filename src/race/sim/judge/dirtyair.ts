import { angDiff } from '#base/geo';
import { sgn } from '../angles';
import { SHADOW_LEN, shadowOf } from '../physics';
import type { Race } from '../race';
import type { RaceBoat } from '../types';
import { isNear } from './rules';

const DIRTY = {
  /** Share of the second worst shadow that adds to the worst, and the most that all take. */
  second: 0.5,
  most: 0.4,
  /** Degrees that the wind bends in a shadow of `at`. */
  bend: 4,
  at: 0.3,
};

/** Works out how much wind each boat loses to the boats upwind of it. */
export function dirtyAir(race: Race): void {
  for (const boat of race.boats) {
    boat.shadow = 0;
    boat.shadowShift = 0;
    if (race.local(boat) && boat.p.finished === null) shade(race, boat);
  }
}

function shade({ boats, cls }: Race, boat: RaceBoat): void {
  const { x, z, hdg } = boat.st;
  const reach = SHADOW_LEN * cls.length;
  let worst = 0;
  let second = 0;
  let caster: RaceBoat | null = null;
  for (const other of boats) {
    if (other === boat || !isNear(other.st, boat.st, reach) || !castsShadow(other)) continue;
    const taken = shadowOf(other.st, cls.length, x, z);
    if (taken > worst) {
      second = worst;
      worst = taken;
      caster = other;
    } else if (taken > second) second = taken;
  }
  if (!caster) return;
  boat.shadow = Math.min(DIRTY.most, worst + DIRTY.second * second);
  boat.shadowShift = (-sgn(angDiff(caster.st.hdg, hdg)) * DIRTY.bend * boat.shadow) / DIRTY.at;
}

function castsShadow({ kind, gone, recOff, net, p }: RaceBoat): boolean {
  return !gone && !recOff && p.finished === null && (kind !== 'remote' || net?.seen === true);
}
