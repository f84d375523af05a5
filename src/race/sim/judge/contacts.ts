import type { Race } from '../race';
import type { RaceBoat, SolidMark } from '../types';
import { hullGap, isNear, touchGap } from './rules';
import { ruleView } from './view';

const CONTACT = {
  /** Centres farther apart than so many hull lengths cannot touch. */
  reach: 1.2,
  /** Metres between two hulls pushed apart, for each that was moved. */
  clear: 0.01,
  /** Speed left after a bump, and the seconds until the next one costs speed again. */
  speedK: 0.55,
  pause: 2,
  /** Speed left after each step against a mark. */
  markK: 0.97,
};
/** Centres nearer than this have no direction between them, m. */
const COINCIDENT = 0.001;

const scratchOne = ruleView();
const scratchOther = ruleView();

/** Pushes touching hulls apart, and keeps hulls out of the marks. */
export function contacts(race: Race): void {
  const { boats } = race;
  for (let i = 0; i < boats.length; i++) {
    const one = boats[i]!;
    if (!isSolid(one)) continue;
    for (let j = i + 1; j < boats.length; j++) {
      const other = boats[j]!;
      if (isSolid(other) && (race.local(one) || race.local(other))) meet(race, one, other);
    }
  }
  const marks = race.markList();
  for (const boat of boats) if (race.local(boat)) keepOffMarks(boat, marks, race.cls.beam / 2);
}

/** A recorded boat is drawn only; a remote one is there from its first sample until it leaves. */
export function isSolid({ kind, gone, net }: RaceBoat): boolean {
  return kind !== 'rec' && !gone && (kind !== 'remote' || net?.seen === true);
}

function meet(race: Race, one: RaceBoat, other: RaceBoat): void {
  const dx = other.st.x - one.st.x;
  const dz = other.st.z - one.st.z;
  const reach = CONTACT.reach * race.cls.length;
  const apart2 = dx * dx + dz * dz;
  if (!(apart2 <= reach * reach)) return;
  const viewOne = race.rb(one, scratchOne);
  const viewOther = race.rb(other, scratchOther);
  const overlap = touchGap(viewOne, viewOther) - hullGap(viewOne, viewOther);
  if (!(overlap > 0)) return;

  const apart = Math.sqrt(apart2);
  const ux = apart < COINCIDENT ? 1 : dx / apart;
  const uz = apart < COINCIDENT ? 0 : dz / apart;
  const bothLocal = race.local(one) && race.local(other);
  const push = (bothLocal ? overlap / 2 : overlap) + CONTACT.clear;
  if (race.local(one)) move(one, -push * ux, -push * uz);
  if (race.local(other)) move(other, push * ux, push * uz);
  bump(race, one, other);
}

function move({ st }: RaceBoat, dx: number, dz: number): void {
  st.x += dx;
  st.z += dz;
}

function bump(race: Race, one: RaceBoat, other: RaceBoat): void {
  if (!cooledDown(race, bumpKey(one, other), CONTACT.pause)) return;
  if (race.local(one)) one.st.v *= CONTACT.speedK;
  if (race.local(other)) other.st.v *= CONTACT.speedK;
  if (one === race.me || other === race.me) race.emit('bump', race.me);
}

const bumpKey = (one: RaceBoat, other: RaceBoat) => `bump${one.id}|${other.id}`;

/** Two boats, in the fleet's order, bumped in the last so many seconds. */
export function bumpedWithin(
  { cool, t, cls }: Race,
  one: RaceBoat,
  other: RaceBoat,
  seconds: number,
): boolean {
  if (!isNear(one.st, other.st, 2 * CONTACT.reach * cls.length)) return false;
  const last = cool.get(bumpKey(one, other));
  return last !== undefined && t - last <= seconds;
}

/** True, and noted, when a call was not made in the last `pause` seconds. */
export function cooledDown({ cool, t }: Race, key: string, pause: number): boolean {
  const last = cool.get(key);
  if (last !== undefined && t - last < pause) return false;
  cool.set(key, t);
  return true;
}

function keepOffMarks({ st }: RaceBoat, marks: readonly SolidMark[], halfBeam: number): void {
  for (const mark of marks) {
    const r = mark.r + halfBeam;
    const dx = st.x - mark.x;
    const dz = st.z - mark.z;
    const apart2 = dx * dx + dz * dz;
    if (!(apart2 < r * r) || apart2 <= COINCIDENT * COINCIDENT) continue;
    const out = r / Math.sqrt(apart2);
    st.x = mark.x + dx * out;
    st.z = mark.z + dz * out;
    st.v *= CONTACT.markK;
  }
}
