import { makeHidden } from './boats/hidden';
import { makeSeatBar } from './boats/seatbar';
import { makeFoot } from './chrome/foot';
import { makeHelpLine } from './chrome/helpline';
import { makeNoPosition } from './chrome/noposition';
import { makeTopBar } from './chrome/topbar';
import type { Component } from './laterparts';
import { makeLive } from './live';
import { readManualWind } from './live/manualwind';
import type { ReplayPage } from './page';
import { explainOtherBoat } from './wiring/askedboat';
import { makeCameras } from './wiring/cameras';
import { makeSheetShift } from './wiring/sheetshift';
import { makeSurroundings } from './wiring/surroundings';
import { makeTails } from './wiring/tails';
import { makeTimeline, startPlaying } from './wiring/timeline';

interface Row {
  name: string;
  /** Builds the component and connects it to those of earlier rows. */
  // biome-ignore lint/suspicious/noConfusingVoidType: a component that need not hear of anything answers nothing.
  make(page: ReplayPage): Component | void;
}

/** All that the replay is made of, in the order of making. A new component is a row here, and a step in `frame.ts`
 *  where it has something to do in every frame; `laterparts.ts` lists what is still to come. */
const TABLE: readonly Row[] = [
  { name: 'timeline', make: makeTimeline },
  { name: 'cameras', make: makeCameras },
  { name: 'tails', make: makeTails },
  { name: 'seat bar', make: makeSeatBar },
  { name: 'top bar', make: makeTopBar },
  { name: 'room for sheets', make: makeSheetShift },
  { name: 'hidden boats', make: makeHidden },
  { name: 'surroundings', make: makeSurroundings },
  { name: 'hand-set wind', make: (page) => void readManualWind(page) },
  { name: 'no-position line', make: makeNoPosition },
  { name: 'asked boat', make: explainOtherBoat },
  { name: 'help line', make: makeHelpLine },
  { name: 'live', make: makeLive },
  { name: 'foot', make: makeFoot },
  { name: 'playback', make: startPlaying },
];

export function makeComponents(page: ReplayPage): void {
  for (const { name, make } of TABLE) {
    const component = make(page);
    if (component) page.components.set(name, component);
  }
  page.live.start();
}
