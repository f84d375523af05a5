import { tryAgain } from '#base/tryagain';
import { makeSignIn } from './account/signin';
import { makeBarsSwitch } from './bars/switch';
import { makeActivity } from './boats/activity';
import { explainOtherBoat } from './boats/askedboat';
import { makeHidden } from './boats/hidden';
import { makeJolts } from './boats/jolts';
import { makeNameSpeeds } from './boats/namespeeds';
import { makeTails } from './boats/tails';
import { makeTrackPreview } from './boats/trackpreview';
import { makeCameras } from './camera/component';
import { followFreeRoom } from './camera/freeroom';
import { makeMap } from './camera/mapview';
import { makeModeSwitch } from './camera/mode';
import { makeSeatBar } from './camera/seatbar';
import { makeFoot } from './chrome/foot';
import { makeHelpLine } from './chrome/helpline';
import { makeLostPicture } from './chrome/lostpicture';
import { makeNoPosition } from './chrome/noposition';
import { makeTopBar } from './chrome/topbar';
import { makeCompass } from './compass/component';
import type { Component } from './component';
import { makeCourse } from './course/component';
import { makeLive } from './live/component';
import type { ReplayPage } from './page';
import { makeTimeline, startPlaying } from './timeline/component';
import { makeVenue } from './venue/component';
import { makeWindBox } from './wind/component';
import { makeManualWind } from './wind/manualwind';

/** Builds a component and connects it to those of earlier rows. */
// biome-ignore lint/suspicious/noConfusingVoidType: a component that need not hear of anything answers nothing.
type Make = (page: ReplayPage) => Component | void;

/** All that the replay is made of, in the order of making; within one moment of the frame they act in this order,
 *  too. A new panel is a folder and a row. */
const TABLE: Readonly<Record<string, Make>> = {
  'sign-in': makeSignIn,
  timeline: makeTimeline,
  cameras: makeCameras,
  tails: makeTails,
  map: makeMap,
  'free room': followFreeRoom,
  'track preview': makeTrackPreview,
  course: makeCourse,
  mode: makeModeSwitch,
  seats: makeSeatBar,
  'top bar': makeTopBar,
  'wind box': makeWindBox,
  compass: makeCompass,
  'hidden boats': makeHidden,
  'bars switch': makeBarsSwitch,
  activity: makeActivity,
  venue: makeVenue,
  jolts: makeJolts,
  'hand-set wind': makeManualWind,
  'lost picture': makeLostPicture,
  'no-position line': makeNoPosition,
  'name speeds': makeNameSpeeds,
  'asked boat': explainOtherBoat,
  'help line': makeHelpLine,
  live: makeLive,
  foot: makeFoot,
  playback: startPlaying,
  'live start': ({ live }) => live.start(),
};

/** Without them there is nothing to watch, and the viewer is told why. */
const VITAL: ReadonlySet<string> = new Set(['timeline', 'cameras', 'map']);

/** What can wait until the first picture stands: its script is fetched by then. */
const LATER: Readonly<Record<string, () => Promise<Make>>> = {
  editing: () => import('./editing/component').then((m) => m.makeEditing),
  bars: () => import('./bars/component').then((m) => m.makeBars),
  videos: () => import('./videos/component').then((m) => m.makeVideos),
  photos: () => import('./photos/component').then((m) => m.makePhotos),
  boats: () => import('./boatsheet/component').then((m) => m.makeBoatSheet),
  account: () => import('./account/component').then((m) => m.makeAccount),
  sessions: () => import('./othersessions/component').then((m) => m.makeSessions),
  settings: () => import('./settings/component').then((m) => m.makeSettings),
  sound: () => import('./sound/component').then((m) => m.makeSound),
  wind: () => import('./wind/sheetcomponent').then((m) => m.makeWindSheet),
};

export function makeComponents(page: ReplayPage): void {
  Object.entries(TABLE).forEach(([name, make], place) => {
    add(page, name, make, place);
  });
}

/** Their scripts come side by side, however long the line is down, but each is made after those above it. */
export async function makeLaterComponents(page: ReplayPage): Promise<void> {
  const rows = Object.entries(LATER).map(([name, load]) => ({ name, loading: tryAgain(load) }));
  for (const { loading } of rows) loading.catch(() => null);
  let place = Object.keys(TABLE).length;
  for (const { name, loading } of rows) {
    const make = await loading.catch((error) => page.components.report(name, error));
    if (make) add(page, name, make, place++);
  }
}

/** The replay goes on without a component that cannot be made, unless there is none without it. */
function add(page: ReplayPage, name: string, make: Make, place: number): void {
  try {
    const component = make(page);
    if (component) page.components.add(name, component, place);
  } catch (error) {
    if (VITAL.has(name)) throw error;
    page.components.report(name, error);
  }
}
