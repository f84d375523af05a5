import type { Bridge } from '#base/obstacles';
import { dirOf } from '../angles';
import { DT } from '../constants';
import { updateProgress } from '../course';
import { kinEvent, kineticsStep, updatePenalty } from '../judge';
import { pushOff, step } from '../physics';
import type { Race } from '../race';
import { sailorInput } from '../sailor';
import type { Pair, RaceBoat, StepInput } from '../types';
import { bridgeDist } from '../watermap';
import { physEvent, progressEvent } from './happenings';
import { playerInput } from './playerinput';
import { poseRec } from './recorded';
import { remoteStep } from './remote';
import { statsStep } from './stats';
import { excuseTurn } from './watchstate';

/** Dirty air below this share is not felt. */
const FELT_SHADOW = 0.005;
/** Seconds aground before a boat is pushed off. */
const STRANDED_S = { player: 3, sailor: 1.2 };

/** A boat eases up before a bridge its mast does not fit under. */
const BRIDGE = {
  /** Looked ahead: hull lengths and seconds of speed; below the least speed (m/s) not at all. */
  hulls: 0.6,
  seconds: 2,
  least: 0.3,
  /** Metres to the bridge there, the speed kept, and the metres within which a grounding is its doing. */
  gap: 2,
  speedK: 0.35,
  blame: 3,
};
/** `grounded` of a boat held by a bridge: not 0, or it would run aground anew on every step. */
const HELD_S = 0.01;

/** Up to this many degrees wider than the best upwind angle, a slow boat may scull to turn. */
const CLOSE_HAULED_MARGIN = 2;

const scratchInput: StepInput = {};
const scratchJudged = { pump: false, hike: 0, rudder: 0, closeTwa: 0 };
const scratchDir: Pair = [0, 0];

/** Moves every boat by one step, in the order of the fleet. */
export function sailFleet(race: Race, deciding: boolean): void {
  for (const boat of race.boats) {
    if (boat.kind === 'remote') remoteStep(race, boat);
    else if (boat.kind === 'rec') replayBoat(race, boat);
    else sailBoat(race, boat, deciding);
  }
}

/** A boat that reappears after a hole in its recording has not sailed the way between. */
function replayBoat(race: Race, boat: RaceBoat): void {
  const { recOff } = boat;
  noteCounted(boat);
  const shown = poseRec(race, boat);
  if (shown && !recOff && !boat.scenery) followCourse(race, boat);
}

function sailBoat(race: Race, boat: RaceBoat, deciding: boolean): void {
  const { cls, env, t } = race;
  const { st } = boat;
  const { hdg, twa } = st;
  const isPlayer = boat.kind === 'player';

  const inp = boat.ai ? sailorInput(race, boat, boat.ai, deciding) : helmInput(race);
  const shaded = boat.shadow > FELT_SHADOW;
  inp.shadow = shaded ? boat.shadow : undefined;
  inp.shadowShift = shaded ? boat.shadowShift : undefined;
  if (st.v > BRIDGE.least && bridgeAhead(race, boat, BRIDGE.hulls, BRIDGE.seconds, BRIDGE.gap)) {
    inp.speedK = (inp.speedK ?? 1) * BRIDGE.speedK;
  }

  step(st, inp, cls, env, DT);

  if (st.event === 'aground') blameBridge(race, boat);
  if (st.event) physEvent(race, boat, st.event);
  if (isPlayer && !boat.ai && race.mode !== 'free') judgePropulsion(race, boat, inp);
  if (st.grounded > (isPlayer ? STRANDED_S.player : STRANDED_S.sailor)) {
    pushOff(st, cls, env);
    if (isPlayer) race.emit('pushed', boat);
  }
  followCourse(race, boat);
  if (boat.pen && updatePenalty(boat.pen, hdg, st.hdg, twa, st.twa).done) {
    boat.pen = null;
    boat.penDone++;
    excuseTurn(boat);
    race.emit('penaltyDone', boat);
  }
  if (isPlayer) statsStep(race, boat, t);
}

function helmInput(race: Race): StepInput {
  const inp = playerInput(race, race.hikeBefore, scratchInput);
  race.hikeBefore = inp.hike ?? 0;
  return inp;
}

/**
 * Counts the way since the last count, pushes by other hulls included: a boat pushed over a line has crossed
 * it, and one that is pushed back again and again at a mark doesn't get round it.
 */
function followCourse(race: Race, boat: RaceBoat): void {
  if (race.mode === 'free') return;
  const { course, t, gunT } = race;
  const { p, countedAt, st } = boat;
  const events = updateProgress(p, course, countedAt.x, countedAt.z, st.x, st.z, t, gunT);
  noteCounted(boat);
  for (const event of events) progressEvent(race, boat, event);
}

function noteCounted({ countedAt, st }: RaceBoat): void {
  countedAt.x = st.x;
  countedAt.z = st.z;
}

function judgePropulsion(race: Race, boat: RaceBoat, inp: StepInput): void {
  scratchJudged.pump = inp.pump ?? false;
  scratchJudged.hike = race.assist === 'easy' ? 0 : (inp.hike ?? 0);
  scratchJudged.rudder = inp.rudder ?? 0;
  scratchJudged.closeTwa = race.vmg.up.twa + CLOSE_HAULED_MARGIN;
  const verdict = kineticsStep(boat.kin, boat.st, scratchJudged, race.t);
  if (verdict) kinEvent(race, boat, verdict);
}

/** A low bridge near the point so many hull lengths and seconds of speed ahead. */
function bridgeAhead(
  { low, cls }: Race,
  { st }: RaceBoat,
  hulls: number,
  seconds: number,
  gap: number,
): Bridge | null {
  if (low.length === 0) return null;
  const metres = hulls * cls.length + seconds * st.v;
  const [headX, headZ] = dirOf(st.hdg, scratchDir);
  for (const bridge of low) {
    if (bridgeDist(bridge, st.x + headX * metres, st.z + headZ * metres) < gap) return bridge;
  }
  return null;
}

function blameBridge(race: Race, boat: RaceBoat): void {
  const bridge = bridgeAhead(race, boat, 1, 0, BRIDGE.blame);
  if (!bridge) return;
  const { name, clearance } = bridge;
  boat.st.event = null;
  boat.st.grounded = HELD_S;
  race.emit('bridgeLow', boat, { name, clearance, mast: race.cls.mastH });
}
