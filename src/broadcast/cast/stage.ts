import { Mesh, type Object3D } from 'three';
import { makeProjector, type Projector } from '#base/geo';
import { apiBase, replayAuth } from '#session/api';
import { awaitJolts } from '#session/jolts';
import { LiveFeed } from '#session/live';
import { Tracks } from '#session/tracks';
import { fleetCentre } from '#session/tracks/samples';
import type { JoltMap, SessionMeta } from '#session/types';
import { Weather } from '#session/weather';
import { Cameras } from '#views/seats';
import { Tails } from '#views/tails';
import { Fleet } from '#world/fleet/boats';
import { createScene, type View } from '#world/scene/scene';
import { buildVenue, type VenueSummary } from '#world/venue/venue';
import { CourseGfx } from '../coursegfx';
import { CastFailure } from './failure';
import type { CastSession } from './session';

/** The session's water with all that is drawn on it. */
export interface Stage {
  canvas: HTMLCanvasElement;
  /** The scene's origin, [lat, lon]. */
  center: readonly [lat: number, lon: number];
  projector: Projector;
  meta: SessionMeta;
  view: View;
  weather: Weather;
  tracks: Tracks;
  fleet: Fleet;
  tails: Tails;
  /** Carries the camera aboard a boat. */
  cams: Cameras;
  course: CourseGfx;
  /** The crews' fast crossings; null until they are read, or when there are none. */
  jolts: JoltMap | null;
  /** Null until it stands, or when none could be built. */
  venue: VenueSummary | null;
}

/** For a session that says nowhere where it is. */
const SOMEWHERE: [number, number] = [55.3, 21];
/** The boats are drawn as finely as this many frames a second allow. */
const FRAME_RATE = { low: 30, good: 36 };
/** Thinner and fainter than in the replay: half the width at the eye and what each metre of distance adds, metres. */
const TAILS = { minutes: '1', width: 0.06, perMetre: 0.0014, alpha: 0.65 };

export async function buildStage(
  { api, meta, roster, overview }: CastSession,
  canvas: HTMLCanvasElement,
): Promise<Stage> {
  const center = fleetCentre(overview, new Set(roster.map(({ id }) => id))) ?? meta.center ?? SOMEWHERE;
  const projector = makeProjector(...center);
  const view = openScene(canvas);
  const weather = new Weather(api, center);
  const tracks = new Tracks(api, projector, meta, roster);
  await tracks.loadOverview(overview);
  // The overlay has labels of its own.
  const fleet = new Fleet(view, roster, tracks, document.createElement('div'));
  fleet.mends = true;
  await fleet.load();
  fleet.setLabels(false);
  fleet.fpsLow = FRAME_RATE.low;
  fleet.fpsGood = FRAME_RATE.good;

  const tails = new Tails(view, fleet, tracks, meta, null);
  const cams = new Cameras(view.camera, canvas, fleet, () => {});
  const course = new CourseGfx(view);
  const stage: Stage = {
    ...{ canvas, center, projector, meta, view, weather, tracks, fleet, tails, cams, course },
    jolts: null,
    venue: null,
  };
  thinTails(tails);
  // The director turns the camera; a touch or a key must not.
  cams.setEnabled(false);
  void readJolts(stage, api.sid);
  buildVenue(api, projector, view.scene, center).then(
    (venue) => {
      stage.venue = venue;
    },
    (error) => console.warn('venue', error),
  );
  return stage;
}

/** Reads the newest seconds of a session that is on the water, until it is stopped. */
export function followLive(
  { tracks, fleet, tails, meta }: Stage,
  api: CastSession['api'],
  now: () => number,
): LiveFeed {
  const feed = new LiveFeed({
    api,
    tracks,
    st: meta,
    hooks: {
      onTail(answer, from) {
        const t = now();
        const before = fleet.poses(t);
        const result = tracks.applyTail(answer, from);
        fleet.revised(before, t);
        tails.setEnd(tracks.edge);
        return result;
      },
    },
  });
  feed.start();
  return feed;
}

/** Gives back the graphics card's memory; the canvas can't be drawn on again. */
export function strike({ venue, tails, course, cams, fleet, view }: Stage): void {
  venue?.dispose();
  tails.dispose();
  course.dispose();
  cams.dispose();
  fleet.dispose();
  // The models outlive the picture; what this one's graphics card holds of them must not.
  for (const template of fleet.templates.values()) releaseShapes(template);
  const { renderer } = view;
  renderer.dispose();
  if (!renderer.getContext().isContextLost()) renderer.forceContextLoss();
}

function releaseShapes(model: Object3D): void {
  model.traverse((part) => part instanceof Mesh && part.geometry.dispose());
}

function openScene(canvas: HTMLCanvasElement): View {
  try {
    return createScene(canvas);
  } catch (error) {
    throw new CastFailure('webgl', error);
  }
}

async function readJolts(stage: Stage, sid: string): Promise<void> {
  const jolts = await awaitJolts(sid, undefined, { base: apiBase(), headers: replayAuth() });
  if (!jolts) return;
  stage.jolts = jolts;
  stage.fleet.setJolts(jolts);
}

function thinTails(tails: Tails): void {
  tails.setMode(TAILS.minutes);
  for (const { mat } of tails.per.values()) {
    mat.uniforms.uW.value = TAILS.width;
    mat.uniforms.uK.value = TAILS.perMetre;
    mat.uniforms.uAlpha.value = TAILS.alpha;
  }
}
