import type { World } from '#race/world/world';
import type { Component } from './component';
import { makeControls } from './controls/component';
import { makeFreeRoom } from './freeroom/component';
import type { Game } from './game';
import { makeCard } from './instruments/card';
import { makeClock } from './instruments/clock';
import { makeGuideArrow } from './instruments/guidebutton';
import { makeHints } from './instruments/hints';
import { makeInstruments } from './instruments/instruments';
import { makeLens } from './instruments/lens';
import { makePositions } from './instruments/positions';
import { makeLesson } from './lesson/component';
import { makeCalls } from './messages/calls';
import { makeMessages } from './messages/component';
import { makePenalties } from './messages/penalties';
import { makeRaceUI } from './onboard';
import { makeResults } from './results/component';
import { makePractice } from './results/practice';
import { makeSessionBoats } from './sessionboats/component';
import { makeRecorded } from './sessionrun/component';
import { makeSessionTimeline } from './sessiontimeline/component';
import { makeSettings } from './settings/component';
import { makeSounds } from './sounds';
import { makeSurvey } from './survey/component';

/** Builds a component, with the 3D picture at hand. */
// biome-ignore lint/suspicious/noConfusingVoidType: a component that need not hear of anything answers nothing.
export type Make = (game: Game, world: World) => Component | void;

/** All that a race is sailed with, in the order of making; within one moment of the frame, and when something is
 *  offered to them, they act in this order, too. Loaded in one piece while the first screen stands: a slow line takes
 *  its time over each file. A new one is a folder and a row. */
export const COMPONENTS: Readonly<Record<string, Make>> = {
  survey: makeSurvey,
  lesson: makeLesson,
  // Before the controls, which deal with some of what it counts.
  penalties: makePenalties,
  card: makeCard,
  sounds: makeSounds,
  raceui: makeRaceUI,
  controls: makeControls,
  guide: makeGuideArrow,
  instruments: makeInstruments,
  clock: makeClock,
  hints: makeHints,
  positions: makePositions,
  freeroom: makeFreeRoom,
  lens: makeLens,
  practice: makePractice,
  results: makeResults,
  messages: makeMessages,
  calls: makeCalls,
  recorded: makeRecorded,
  timeline: makeSessionTimeline,
  boats: makeSessionBoats,
  settings: makeSettings,
};
