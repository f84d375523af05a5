/*
 * Shows a recorded session on the 2D map, with its boats multiplied if more are asked for than
 * sailed. Session data, roster and track overview are loaded first, because the projector that
 * places tracks and venue needs their centre. Fleet and tails then read poses through one wrapped
 * source, which also answers for the copies. Each frame asks for the tracks around the current
 * time, moves the fleet and draws the map.
 */
import { makeProjector } from '#base/geo';
import { Api } from '#session/api';
import { loadSessionMeta } from '#session/meta';
import { loadRoster } from '#session/roster';
import { Tracks } from '#session/tracks';
import { fleetCentre } from '#session/tracks/samples';
import type { Pose, RosterEntry } from '#session/types';
import { Map2D } from '#views/map2d';
import { Tails, type TailTracks } from '#views/tails';
import { Fleet } from '#world/fleet/boats';
import { readIndex } from '#world/venue/files';
import { buildVenue } from '#world/venue/venue';
import { labelContainer } from './fleet';
import type { Subject } from './subjects';

declare global {
  interface Window {
    map2d?: Map2D;
  }
}

/** A further boat on a boat's track sails so many seconds behind it and so many metres beside it. */
const COPY_BEHIND_S = 11;
const COPY_BESIDE_M = 18;
/**
 * Parts a copy's id from its number, so a roster id must not contain it.
 */
const COPY_MARK = '+';

/** map=trakai-race: a session on the 2D map, its first boat followed; at=600 (seconds into it), boats=60 makes so many
 *  of it, tail=2, 10 or all, colour=speed …, follow=0 frames everybody, mpp=0.5 zooms. */
export const map: Subject = async (session, bench) => {
  const { view, keys, wind } = bench;
  const api = new Api('', session);
  const [meta, roster] = await Promise.all([loadSessionMeta(api), loadRoster(api)]);
  const overview = await Tracks.fetchOverview(api, meta);
  // If the overview gives no centre, the session's own data must have one.
  const center = fleetCentre(overview) ?? meta.center!;
  const projector = makeProjector(...center);
  const tracks = new Tracks(api, projector, meta, roster);
  await tracks.loadOverview(overview);

  const boats = crowd(roster, Number(keys.get('boats') ?? roster.length));
  // Fleet and tails share this object, so a copy's tail runs where the copy sails.
  const source: TailTracks = { sample: (id, t) => sampleOf(tracks, id, t), onUpdate: null };
  // The listener is looked up at each call, so one that is set on the source later still hears of
  // new chunks.
  tracks.onUpdate = (chunk, from) => source.onUpdate?.(chunk, from);
  const fleet = new Fleet(view, boats, source, labelContainer());
  await fleet.load();
  fleet.labelsEl.hidden = true;
  for (const b of fleet.boats.values()) fleet.setSuffix(b, b.info.role === 'buoy' ? '' : '3.9 kn 12°');
  const tails = new Tails(view, fleet, source, meta, boats[0]!.id);
  tails.setMode(keys.get('tail') ?? '2');
  tails.setMeaning(keys.get('colour') ?? 'boat');
  tails.setWind(wind.twd);
  // The session's id begins with its venue's: `trakai-race` finds `trakai`. With no match the
  // entry is undefined.
  const entry = (await readIndex('./venues/')).find(({ id }) => session.startsWith(id));
  await buildVenue(api, projector, view.scene, null, { entry });

  const overlay = document.createElement('canvas');
  overlay.style.cssText = 'position: fixed; inset: 0; width: 100%; height: 100%; pointer-events: none';
  document.body.append(overlay);
  const canvas = view.renderer.domElement;
  const map2d = new Map2D({ canvas, overlay, fleet, tracks, tails, myId: boats[0]!.id });
  map2d.startFollow = keys.get('follow') !== '0';
  // A picked boat becomes the followed one; the id is set before the flight, which goes to that
  // boat.
  map2d.onPickBoat = (id) => {
    map2d.myId = id;
    map2d.flyTo();
  };
  view.setMapMode(true);
  map2d.setActive(true);
  if (keys.has('mpp')) map2d.zoomClose(Number(keys.get('mpp')));
  window.map2d = map2d;

  // Milliseconds on the session's clock: 600 seconds after its start unless `at` says otherwise.
  let t = meta.start + 1000 * Number(keys.get('at') ?? 600);
  tracks.ensure(t);
  // The bench's loop reads this in each frame and draws through it instead of the view's own
  // camera.
  bench.camera = map2d.camera;
  return (timeS, dt) => {
    if (!keys.has('t')) t += 1000 * dt;
    // Comes before the fleet's update, which samples the tracks at this same time.
    tracks.ensure(t);
    fleet.update(t, Math.min(dt, 0.25), wind, timeS);
    map2d.update(dt);
    map2d.draw(t);
  };
};

/**
 * Goes round the roster until the count is reached. With 25 entries, boat 30 is the first copy of
 * entry 5, its id ending in `+1`; the first round uses the entries themselves. Copying descriptors
 * keeps any getters live, where a spread would freeze their present values.
 */
function crowd(roster: readonly RosterEntry[], count: number): RosterEntry[] {
  return Array.from({ length: count }, (_, i) => {
    const entry = roster[i % roster.length]!;
    const copy = Math.floor(i / roster.length);
    return copy
      ? Object.defineProperties({} as RosterEntry, {
          ...Object.getOwnPropertyDescriptors(entry),
          id: { value: `${entry.id}${COPY_MARK}${copy}` },
        })
      : entry;
  });
}

function sampleOf(tracks: Tracks, id: string, t: number): Pose | null {
  // An id without the mark gets copy 0, so its time and place stay as they are. One ending in `+2`
  // is sampled 22 s earlier and moved 36 m along x; a null pose is passed on.
  const [original = id, copy = 0] = id.split(COPY_MARK);
  const pose = tracks.sample(original, t - 1000 * COPY_BEHIND_S * Number(copy));
  return pose && { ...pose, x: pose.x + COPY_BESIDE_M * Number(copy) };
}
