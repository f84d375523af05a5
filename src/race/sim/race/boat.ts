import { angDiff } from '#base/geo';
import { sgn } from '../angles';
import { makeProgress } from '../course';
import { makeKinetics } from '../judge';
import { makeBoat } from '../physics';
import type { BoatState, RaceBoat, RaceBoatStats } from '../types';
import { makeWatch } from './watchstate';

/** What tells one boat of a race from another; the rest is the same for all at first. */
export type NewBoat = Pick<RaceBoat, 'id' | 'kind' | 'sail' | 'color' | 'hull' | 'st'> &
  Partial<
    Pick<RaceBoat, 'nation' | 'slot' | 'ai' | 'scenery' | 'recSail' | 'name' | 'model' | 'rec' | 'recOff'>
  >;

/** Never sails: it is kept so that the browser keeps what it has learned of a boat's fields, see `seenFractions`. */
const firstBoat: RaceBoat[] = [];

export function makeRaceBoat(fields: NewBoat, twd: number): RaceBoat {
  if (!firstBoat.length) {
    const st = makeBoat(0, 0, 0);
    firstBoat.push(seenFractions(shapeBoat({ id: '', kind: 'ai', sail: '', color: '', hull: '', st }, 0)));
  }
  return shapeBoat(fields, twd);
}

/**
 * Browsers store a field that has only held whole numbers in another way than one with a fraction, and throw away what
 * they have optimised when the first fraction comes: a race would stumble over every new thing that happens to a boat.
 * So one boat gets a fraction in every field before the others are made.
 */
function seenFractions<T extends object>(record: T): T {
  const fields = record as Record<string, unknown>;
  for (const [key, value] of Object.entries(fields)) {
    if (typeof value === 'number') {
      fields[key] = 0.5;
      // A field that was written but once is taken for a constant.
      fields[key] = 0.25;
    } else if (value && typeof value === 'object' && !Array.isArray(value)) seenFractions(value);
  }
  return record;
}

/**
 * Names every field, in one order, so that browsers store all kinds of boats alike: otherwise a race is a good
 * deal slower.
 */
function shapeBoat(fields: NewBoat, twd: number): RaceBoat {
  settle(fields.st, twd);
  return {
    id: fields.id,
    kind: fields.kind,
    sail: fields.sail,
    nation: fields.nation,
    color: fields.color,
    hull: fields.hull,
    slot: fields.slot,
    st: fields.st,
    ai: fields.ai,
    net: fields.kind === 'remote' ? { buf: [], seen: false, slip: { x: 0, z: 0, hdg: 0 } } : null,
    gone: false,
    p: makeProgress(),
    countedAt: { x: fields.st.x, z: fields.st.z },
    pen: null,
    fouls: 0,
    yellow: 0,
    penDone: 0,
    unserved: 0,
    wd: makeWatch(),
    speedK: 1,
    kin: makeKinetics(),
    shadow: 0,
    shadowShift: 0,
    stats: makeStats(),
    finishTime: undefined,
    twsSlow: undefined,
    reefWant: undefined,
    scenery: fields.scenery,
    recSail: fields.recSail,
    name: fields.name,
    model: fields.model,
    rec: fields.rec,
    recOff: fields.recOff,
  };
}

/**
 * What the steps add to a state as things happen, at its neutral value. Added at once and in one order, it
 * leaves all boats the same shape; with shapes of their own a step makes more than twice the garbage.
 */
const LATER_FIELDS: Partial<BoatState> = {
  rudPrev: 0,
  shadow: 0,
  reef: 0,
  reefing: false,
  lastKind: undefined,
  backing: false,
  hikeSlow: 0,
  hikeLock: false,
  recover: 0,
  recPhase: null,
  rollQ: 0,
  wave: 0,
  lastPump: undefined,
};

/** Makes a new state ready to race: boom to leeward, crew to windward. */
export function settle(st: BoatState, twd: number): void {
  Object.assign(st, LATER_FIELDS);
  st.twd = twd;
  st.twa = angDiff(st.hdg, twd);
  st.crewSide = sgn(st.twa);
  st.boomSide = st.crewSide === 1 ? -1 : 1;
}

function makeStats(): RaceBoatStats {
  return {
    tLuff: 0,
    tTight: 0,
    tHeel: 0,
    tIrons: 0,
    tTired: 0,
    tackLoss: [],
    vmgBest: 0,
    vmgWin: [],
    vRing: [],
    pendingTack: null,
    startDelay: null,
    ocs: false,
    rules: {},
    capsizes: 0,
    rolls: 0,
  };
}
