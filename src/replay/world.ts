import { byId } from '#base/elements';
import { makeProjector, type Projector } from '#base/geo';
import { Tracks } from '#session/tracks';
import { fleetCentre } from '#session/tracks/samples';
import { Weather } from '#session/weather';
import { Fleet } from '#world/fleet/boats';
import { Splash } from '#world/fleet/splash';
import { createScene, type View } from '#world/scene/scene';
import type { OpenedSession } from './opening';
import { noPicture } from './opening/earlyend';

/** The session's water with its boats on it. */
export interface World {
  /** The scene's origin, [lat, lon]. */
  center: [number, number];
  projector: Projector;
  view: View;
  weather: Weather;
  tracks: Tracks;
  fleet: Fleet;
}

/** For a session that says nowhere where it is. */
const SOMEWHERE: [number, number] = [55.3, 21];

export async function buildWorld({ api, meta, roster, overview }: OpenedSession): Promise<World> {
  // Where the drawn boats are: a station far ashore must not drag the origin away.
  const center = fleetCentre(overview, new Set(roster.map(({ id }) => id))) ?? meta.center ?? SOMEWHERE;
  globalThis.TF?.setAutoHint(globalThis.TF.is12Place(...center));
  const projector = makeProjector(...center);
  const view = openScene();
  const weather = new Weather(api, center);
  const tracks = new Tracks(api, projector, meta, roster);
  await tracks.loadOverview(overview);
  const fleet = new Fleet(view, roster, tracks, byId('labels'));
  fleet.mends = true;
  await fleet.load();
  if (splashes()) fleet.splash = new Splash(view.scene);
  return { center, projector, view, weather, tracks, fleet };
}

function splashes(): boolean {
  const isOff = new URLSearchParams(location.search).get('splash') === '0';
  return !isOff && !matchMedia('(prefers-reduced-motion: reduce)').matches;
}

function openScene(): View {
  try {
    return createScene(byId<HTMLCanvasElement>('gl'));
  } catch (error) {
    console.warn(error);
    throw noPicture();
  }
}
