/*
 * Turns a table of read functions into GET routes under one session. For each call the session is
 * opened first and then handed, with the call, to the function of that path, whose result is the
 * answer.
 */
import type { Call, Routes } from '../router';
import type { Sessions } from '../sessionstore/sessions';
import { accuracyAt, activity } from './activity';
import { board } from './board';
import { course, gates, race, raceLine } from './course';
import { debrief } from './debrief';
import { boats, bounds, status } from './frame';
import { joltFile, liveJolts } from './jolts';
import { captures } from './photos';
import type { Session } from './session';
import { makeTrackWindow } from './tracks';
import { waterArea } from './water';
import { waveField, windAt, windField } from './weather';

/** All that can be read of one session. */
export function readRoutes(sessions: Sessions, venuesDir: string): Routes {
  // `makeTrackWindow()` runs once here, not once a call: the reader it returns remembers when each
  // session's plan is ready, and a fresh one would answer `building` to every read of a finished
  // session.
  const reads: Record<string, (session: Session, call: Call) => unknown> = {
    bounds,
    status,
    boats,
    window: makeTrackWindow(),
    'accuracy-at': accuracyAt,
    activity,
    'imu-jolts/:file': joltFile,
    'jolts/live': liveJolts,
    course,
    'race-line': raceLine,
    gates,
    race,
    board,
    'wind-at': windAt,
    wavefield: waveField,
    windfield: windField,
    'water-area': (session) => waterArea(session, venuesDir),
    captures,
    debrief,
  };
  return Object.fromEntries(
    Object.entries(reads).map(([path, read]) => [
      `GET /sessions/:session/${path}`,
      async (call: Call) => read(await sessions.open(call), call),
    ]),
  );
}
