import { byId } from '#base/elements';
import { makeProjector } from '#base/geo';
import { within } from '#base/tryagain';
import { mountHud } from '#broadcast/hud';
import { LiveFeed, type LiveHooks } from '#session/live';
import { Tracks } from '#session/tracks';
import { fleetCentre } from '#session/tracks/samples';
import { actionsOf } from './actions';
import { keepAwake } from './awake';
import { makeBridge } from './bridge';
import { TvClock } from './clock';
import { mountControls } from './controls';
import { Crews } from './crews';
import { BoardFeed } from './feed';
import { FlatMap } from './flatmap';
import type { OpenedSession } from './opening';
import { Picture } from './picture';
import { reloadAfter } from './reload';

/** A replay begins so long before the gun, ms. */
const LEAD_IN_MS = 75_000;
/** So long the show waits for the first board, which says when the race began, ms. */
const FIRST_BOARD_MS = 8000;

/** Puts everything on the screen and keeps it going. The map is there at once; the 3D picture takes over when it can. */
export async function startShow(opened: OpenedSession): Promise<void> {
  const { api, meta, roster, isLive } = opened;
  const tracks = await loadTracks(opened);
  const crews = new Crews(roster, tracks);
  const hooks: LiveHooks = {
    onRoster: () => crews.refresh(api),
    onEnd: () => clock.endLive(),
    // Boats go out on a session that was opened too early, or was over for the day.
    onLive: () => clock.isLive || reloadAfter(0),
  };
  const live = new LiveFeed({ api, tracks, st: meta, hooks });
  const clock = new TvClock({
    from: () => meta.start,
    to: () => tracks.edge,
    serverNow: isLive ? () => live.serverNow() : null,
  });
  live.start();

  const feed = new BoardFeed({ api, at: () => clock.shown(), nameOf: crews.nameOf });
  clock.seek(opened.moment ?? meta.start);
  const start = () => {
    const gun = feed.training ? 0 : feed.board?.gun_ms;
    return gun ? gun - LEAD_IN_MS : tracks.firstMoving(roster[0]!.id);
  };
  let isMoved = opened.moment !== null;
  const begin = () => {
    // Only ever forward: what has been shown is not shown again.
    if (!isMoved && clock.shown() < start()) clock.seek(start());
  };
  const firstBoard = feed.first();
  await within(FIRST_BOARD_MS, firstBoard);
  begin();
  // Also when the board comes late: only it knows when the race began.
  if (!feed.board) void firstBoard.then(begin);
  void feed.start();

  const results = { forced: false };
  const tvs = makeBridge({
    opened,
    clock,
    feed,
    crews,
    view3d: () => picture.isShown,
    forceResults: () => results.forced,
  });
  window.TVS = tvs;
  const hud = mountHud(byId('overlay'), tvs);
  const mapPlace = byId('map');
  const map = new FlatMap({ place: mapPlace, tvs, crews, objects: opened.objects, api });
  const picture = new Picture({
    place: byId('picture'),
    fade: byId('fade'),
    tvs,
    takesSlow: opened.wants3d,
    onChange: (cast) => {
      window.CAST = cast;
      hud.attach(cast);
      mapPlace.hidden = cast !== null;
    },
  });
  tvs.onPickBoat = (id) => picture.cast?.director.follow(id);
  const refresh = () => {
    isMoved = true;
    void feed.read();
  };
  mountControls(document.body, actionsOf({ tvs, clock, picture, hud, refresh, start, results }));
  keepAwake();

  let last = performance.now();
  const frame = (now: number) => {
    requestAnimationFrame(frame);
    const t = clock.shown();
    crews.poseAt(t);
    if (!picture.isShown) map.draw(t, (now - last) / 1000);
    last = now;
  };
  requestAnimationFrame(frame);
  mapPlace.hidden = false;
  byId('message').remove();
  void picture.mount();
}

async function loadTracks({ api, meta, roster, overview }: OpenedSession): Promise<Tracks> {
  const { start, end, center } = meta;
  const origin = fleetCentre(overview, new Set(roster.map(({ id }) => id))) ?? center ?? [0, 0];
  globalThis.TF?.setAutoHint(globalThis.TF.is12Place(...origin));
  // The store moves its record's end on with a live session.
  const tracks = new Tracks(api, makeProjector(...origin), { start, end }, roster);
  await tracks.loadOverview(overview);
  return tracks;
}
