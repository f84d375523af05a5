import { Components } from '#base/components';
import type { FreeRoom } from '#base/freeroom';
import type { Projector } from '#base/geo';
import { clamp } from '#base/numbers';
import { makeUnits, type Units } from '#base/units';
import type { Api } from '#session/api';
import type { Tracks } from '#session/tracks';
import type { Activity, PlaybackClock, Roster, RosterEntry, SessionMeta } from '#session/types';
import type { Weather } from '#session/weather';
import type { Fleet } from '#world/fleet/boats';
import type { View } from '#world/scene/scene';
import type { UrlState } from './address';
import { PictureShift } from './camera/pictureshift';
import type { Component } from './component';
import type { OpenedSession } from './opening';
import { busiestWindow } from './opening/busiest';
import { type FirstBoat, firstBoat } from './opening/firstboat';
import type { ViewMode } from './opening/viewmode';
import type { World } from './world';

/** What the replay's components share. One per page, for the page's life. */
interface Shared {
  /** As read at the start, and kept true: the address is written from it. */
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
  /** What the page's bars, sheets and panes leave of the picture; `data-covers` says which those are. */
  readonly room: FreeRoom;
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
  /** What each boat was doing; null until it is read. */
  activity: Activity | null;
  readonly shift: PictureShift;
  /** Wall ms of the last rewrite of the address; 0 has the next frame do it. */
  addressAt: number;
  readonly stats: FrameStats;
  /** Asks for prompt frames: something moves or will. */
  wake(): void;
}

/** A component that others call adds its own member here, where it is made. */
export interface ReplayPage extends Shared {
  readonly components: Components<Component>;
}

/** How the frame loop is doing; the fleet's detail reads `idle`. */
interface FrameStats {
  /** Script time of a frame, smoothed, ms. */
  cpu: number;
  frames: number;
  /** The page draws fewer frames than it could. */
  idle: boolean;
}

/** The page before its components: these fill in what is missing. */
export function newPage(opened: OpenedSession, world: World, room: FreeRoom): ReplayPage {
  const { url, viewMode, api, meta, roster } = opened;
  const first = firstBoat(roster, (id) => world.tracks.hasData(id), url);
  world.fleet.myId = first.mine.id;
  if (opened.busiest) url.t = busiestWindow(world.tracks.coarse.values(), meta.start, meta.end) ?? url.t;
  const t = url.t || world.tracks.firstMoving(first.mine.id);
  const shared: Shared = {
    url,
    viewMode,
    api,
    meta,
    roster,
    foundLive: opened.liveNow,
    ...world,
    room,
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
    activity: null,
    shift: new PictureShift(),
    addressAt: 0,
    stats: { cpu: 0, frames: 0, idle: false },
    wake() {},
  };
  return Object.assign(shared, { components: new Components<Component>('replay') }) as ReplayPage;
}
