/*
 * Steps a fleet through a day and returns its true tracks, manoeuvres and phases. In each step the
 * attendants move first, then the coach, then the sailors, and finally boats that are too close
 * are separated. Tracks are noted once a second before anything moves. Sailors hold the state that
 * outlasts a step, such as downUntil and the finish time, from which the phases are worked out
 * after the loop.
 */
import { attendantsOf, Coach } from './attendants';
import { type Cast, craftOf, everybody } from './cast';
import { crewOf, type Sailor } from './crew';
import { STEP_S } from './helm';
import { emptyTrack, note } from './trackbook';
import { separate } from './traffic';
import type { Truth, TruthManoeuvre, TruthPhase } from './truth';
import { spot } from './way';
import { windAt } from './wind';

/** A day on the water to be sailed. */
export interface Outing {
  seed: number;
  origin: [number, number];
  seconds: number;
  gun: number;
  laps: number;
  cast: Cast;
  /** The boat that capsizes at its first gybe after a moment, and how long it lies there. */
  capsize: { boat: string; after: number; seconds: number } | null;
}

const STEPS_PER_SECOND = Math.round(1 / STEP_S);
/** The last boat home is towed for the end of the day. */
const TOW_S = 170;

/** Sails the whole fleet by simple kinematics: polar-like speeds, smooth turns, a start and rounded marks. */
export function sail(outing: Outing): Truth {
  const { cast, seconds, gun, laps, origin } = outing;
  // Twelve Optimists would give 28.8 m, so the minimum of 30 applies; fifteen give 36 m.
  const halfLine = Math.max(30, cast.optimists.length * 2.4);
  const sailors = crewOf(cast, { ...outing, halfLine });
  const optimists = sailors.filter(({ id }) => cast.optimists.includes(id));
  const coach = new Coach(cast.coach);
  const attendants = attendantsOf(cast, halfLine);
  const fleet = [...sailors, coach, ...attendants];

  // Tracks and followed share their order, so an index into one fits the other.
  const followed = everybody(cast).map((id) => fleet.find((one) => one.id === id)!);
  const tracks = followed.map(({ id }) => emptyTrack(id, craftOf(cast, id), seconds));
  const manoeuvres: TruthManoeuvre[] = [];
  const capsizes: TruthPhase[] = [];
  let towed: Sailor | null = null;

  for (let step = 0; step < seconds * STEPS_PER_SECOND; step++) {
    // Dividing a whole step count, not adding up fractions, makes t land exactly on whole seconds,
    // which the integer test below relies on.
    const t = step / STEPS_PER_SECOND;
    if (Number.isInteger(t)) for (const [i, track] of tracks.entries()) note(track, t, followed[i]!);

    for (const attendant of attendants) attendant.move(t);
    // Chosen once and then kept, even if another boat would later count as last. From then on the
    // tow takes precedence over a capsized boat.
    if (t > seconds - TOW_S) towed ??= lastHome(optimists);
    const inNeed = sailors.find(({ downUntil }) => downUntil > t);
    if (towed) coach.tow(towed.hull, spot(-395, 70));
    else
      coach.attend(
        optimists.map(({ hull }) => hull),
        inNeed?.hull,
        t,
      );

    for (const sailor of sailors) {
      // A boat in tow is moved by the coach, so it must not sail itself as well.
      const made = coach.isTowing(sailor.hull) ? null : sailor.sail(fleet, t);
      if (!made) continue;
      manoeuvres.push({ boat: sailor.id, ...made, boomTo: -sailor.tack as 1 | -1 });
      if (made.kind === 'gybe') capsizes.push(...capsizeOf(sailor, outing, t));
    }
    separate(fleet, STEP_S);
  }

  return {
    origin,
    seconds,
    gun,
    laps,
    course: { ...cast.marks, committee: cast.committee },
    tracks,
    manoeuvres: manoeuvres.sort((a, b) => a.t - b.t),
    phases: [...capsizes, ...sailors.flatMap((sailor) => phasesOf(sailor, outing, sailor === towed))],
    windAt,
  };
}

/** Turns a boat over when its moment has come. */
function capsizeOf(sailor: Sailor, { capsize }: Outing, t: number): TruthPhase[] {
  // A downUntil already set means the boat has been over before, so it capsizes once at most. With
  // a moment of 1500 and 40 seconds, a gybe at 1512 keeps it down until 1552.
  if (capsize?.boat !== sailor.id || t < capsize.after || sailor.downUntil) return [];
  sailor.downUntil = t + capsize.seconds;
  return [{ boat: sailor.id, kind: 'capsized', from: t, to: sailor.downUntil }];
}

function lastHome(sailors: Sailor[]): Sailor {
  // Zero means not finished, which ranks behind every arrival. On a tie the earlier boat in the
  // list stays, and an empty list throws.
  const arrival = ({ skipper }: Sailor) => skipper.finished || Number.POSITIVE_INFINITY;
  return sailors.reduce((last, one) => (arrival(one) > arrival(last) ? one : last));
}

function phasesOf({ id: boat, skipper }: Sailor, outing: Outing, towed: boolean): TruthPhase[] {
  const after = outing.cast.guests.find(({ id }) => id === boat)?.after ?? 0;
  const done = skipper.finished || outing.seconds;
  // With 3600 seconds, a towed boat that finished at 3000 races until then, is in transit to 3430
  // and in tow to the end. Had it not finished by 3430, its race would stop there with no transit.
  const left = towed ? outing.seconds - TOW_S : outing.seconds;
  const phases: TruthPhase[] = [{ boat, kind: 'race', from: outing.gun + after, to: Math.min(done, left) }];
  if (done < left) phases.push({ boat, kind: 'transit', from: done, to: left });
  if (towed) phases.push({ boat, kind: 'towing', from: left, to: outing.seconds });
  return phases;
}
