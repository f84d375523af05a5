/*
 * Puts boats that replay a recording into the race and poses them by the race clock, with position
 * and speed set before the wind they feel is worked out.
 */
import { apparentWind, makeBoat } from '../physics';
import type { Race } from '../race';
import type { BoatState, RaceBoat, RecordedBoat, WindSample } from '../types';

/**
 * Reused for every recorded boat, so `feelWind` copies its numbers and keeps no reference.
 */
const scratchWind: WindSample = { twd: 0, tws: 0, gust: 0 };

export function addRecorded(race: Race, rec: RecordedBoat): void {
  const { x, z } = race.course.origin;
  const boat = race.add({
    id: rec.id,
    kind: 'rec',
    scenery: rec.scenery,
    sail: rec.short || rec.name,
    recSail: rec.sail || '',
    name: rec.name,
    model: rec.model,
    color: rec.color || '#d8f3ff',
    hull: rec.hull || '#ffffff',
    rec,
    recOff: true,
    st: makeBoat(x, z, 0),
  });
  // Moves the boat off the course origin at once if the recording covers the present time.
  poseRec(race, boat);
}

/** Poses a recorded boat for the race clock; false when the recording has nothing there. */
export function poseRec({ t, wind }: Race, boat: RaceBoat): boolean {
  const { st } = boat;
  const pose = boat.rec?.pose(t);
  boat.recOff = !pose;
  if (!pose) return false;
  st.x = pose.x;
  st.z = pose.z;
  // Without a recorded heading the last one stays, whereas missing heel, pitch or speed become 0.
  st.hdg = pose.hdg ?? st.hdg;
  st.heel = pose.heel || 0;
  st.pitch = pose.pitch || 0;
  st.v = pose.sog || 0;
  if (boat.scenery) st.aws = 0;
  else feelWind(st, wind.at(st.x, st.z, t, scratchWind));
  return true;
}

function feelWind(st: BoatState, { twd, tws }: WindSample): void {
  // Set first, as `apparentWind` is handed only the state.
  st.twd = twd;
  st.tws = tws;
  apparentWind(st, st);
}
