import type { Projector } from '#base/geo';
import { clamp } from '#base/numbers';
import { makeUnits, type Units } from '#base/units';
import type { Api } from '#session/api';
import type { Tracks } from '#session/tracks';
import type { PlaybackClock, Roster, RosterEntry, SessionMeta } from '#session/types';
import type { Weather } from '#session/weather';
import type { Cameras } from '#views/seats';
import type { Tails } from '#views/tails';
import type { Fleet } from '#world/fleet/boats';
import type { View } from '#world/scene/scene';
import type { VenueSummary } from '#world/venue/venue';
import type { UrlState } from './address';
import type { HiddenBoats } from './boats/hidden';
import type { Component, LaterParts } from './laterparts';
import type { LiveFollow } from './live';
import type { CrewJolts } from './live/jolts';
import type { OpenedSession } from './opening';
import { busiestWindow } from './opening/busiest';
import { type FirstBoat, firstBoat } from './opening/firstboat';
import type { ViewMode } from './opening/viewmode';
import { PictureShift } from './pictureshift';
import type { Timeline } from './timeline/timeline';
import type { World } from './world';

/** What the replay's components share. One per page, for the page's life. */
export interface ReplayPage extends LaterParts {
  /** As read at the start; `span` changes. */
  readonly url: UrlState;
  readonly viewMode: ViewMode;
  readonly api: Api;
  readonly meta: SessionMeta;
  readonly roster: Roster;
  /** The front door chose it because it is on the water. */
  readonly foundLive: boolean;

  readonly center: [number, number];
  readonly projector: Projector;
  readonly view: View;
  readonly weather: Weather;
  readonly tracks: Tracks;
  readonly fleet: Fleet;

  readonly clock: PlaybackClock;
  /** The viewer's boat: followed, named in the top bar, kept in the address. */
  my: RosterEntry;
  /** How it was chosen at the start. */
  readonly first: FirstBoat;
  mode: '3d' | '2d';
  units: Units;
  readonly shift: PictureShift;
  /** Wall ms of the last rewrite of the address; 0 has the next frame do it. */
  addressAt: number;
  /** Wall ms of the last sign of life: input, or a picture that moves. */
  activeAt: number;
  readonly stats: FrameStats;

  /** What the table made, in its order. */
  readonly components: Map<string, Component>;
  timeline: Timeline;
  cameras: Cameras;
  tails: Tails;
  hidden: HiddenBoats;
  live: LiveFollow;
  jolts?: CrewJolts;
  /** Null where none could be built. */
  venue?: Promise<VenueSummary | null>;
}

/** How the frame loop is doing; the fleet's detail reads `idle`. */
export interface FrameStats {
  /** Script time of a frame, smoothed, ms. */
  cpu: number;
  frames: number;
  /** The page draws fewer frames than it could. */
  idle: boolean;
}

type MadeByTable = 'timeline' | 'cameras' | 'tails' | 'hidden' | 'live';

/** The page before its components: these fill in what is missing. */
export function newPage(opened: OpenedSession, world: World): ReplayPage {
  const { url, viewMode, api, meta, roster } = opened;
  const first = firstBoat(roster, (id) => world.tracks.hasData(id), url);
  world.fleet.myId = first.mine.id;
  if (opened.busiest) url.t = busiestWindow(world.tracks.coarse.values(), meta.start, meta.end) ?? url.t;
  const t = url.t || world.tracks.firstMoving(first.mine.id);
  const page: Omit<ReplayPage, MadeByTable> = {
    url,
    viewMode,
    api,
    meta,
    roster,
    foundLive: opened.liveNow,
    ...world,
    clock: {
      t: clamp(t, meta.start, meta.end),
      playing: false,
      speed: 1,
      userPaused: false,
      wait: false,
    },
    my: first.mine,
    first,
    mode: '3d',
    units: makeUnits(url.prefs.units),
    shift: new PictureShift(),
    addressAt: 0,
    activeAt: 0,
    stats: { cpu: 0, frames: 0, idle: false },
    components: new Map(),
  };
  return page as ReplayPage;
}
