import type { IncomingMessage, ServerResponse } from 'node:http';
import { type Account, Accounts, accountsFromSettings } from './accounts';
import { accuracyAt, activity } from './activity';
import { authRoutes } from './auth';
import { course, gates, race, raceLine } from './course';
import { EditRoutes } from './edits';
import { absurd, Faults } from './faults';
import { boats, bounds, status } from './frame';
import { Refusal, readRecord, sendJson, sendPreflight, sendRefusal } from './http';
import { joltFile, liveJolts } from './jolts';
import { listRoutes } from './lists';
import { readerOf } from './reader';
import { type Recording, readRecording } from './recording';
import { type Call, type Handler, makeRouter, type Router } from './router';
import { openSession, type Session } from './session';
import { emptyState } from './state';
import { Store } from './store';
import { makeTrackWindow } from './tracks';
import { waterArea, waveField, windAt, windField } from './weather';

export interface ServiceOptions {
  /** The sample session, as its maker wrote it. */
  dataDir: string;
  /** Where everything that people write is kept. */
  storeDir: string;
  now?: () => number;
  accounts?: Account[];
  /** Opens /v1/_faults, by which tests order trouble. */
  faults?: boolean;
}

/** The local stand-in for the service: answers everything below /v1 and says whether it did. */
export function createService(
  options: ServiceOptions,
): (req: IncomingMessage, res: ServerResponse) => Promise<boolean> {
  const faults = options.faults ? new Faults() : null;
  const open = once(() => openService(options));

  return async (req, res) => {
    const [address = '', query = ''] = (req.url ?? '').split(/\?(.*)/s);
    if (!address.startsWith('/v1/')) return false;
    const path = address.slice('/v1'.length);
    try {
      if (req.method === 'OPTIONS') sendPreflight(res);
      else if (faults && path === '/_faults') await faults.control(req, res);
      else {
        const struck = await faults?.strike(`${path}?${query}`, res);
        if (struck === true) return true;
        const { router, accounts, now } = await open();
        const { handler, params } = router(req.method ?? 'GET', path);
        const answer = await handler({
          params,
          query: new URLSearchParams(query),
          reader: readerOf(req.headers, accounts),
          now: now(),
          body: () => readRecord(req),
        });
        sendJson(res, 200, struck === 'absurd' ? absurd(answer) : answer);
      }
    } catch (error) {
      if (!(error instanceof Refusal)) console.error(error);
      const refusal = error instanceof Refusal ? error : new Refusal(500, 'The service failed.');
      if (!res.headersSent) sendRefusal(res, refusal);
    }
    return true;
  };
}

interface Service {
  router: Router;
  accounts: Accounts;
  now: () => number;
}

async function openService({ dataDir, storeDir, ...options }: ServiceOptions): Promise<Service> {
  const now = options.now ?? Date.now;
  const store = await Store.open(storeDir, emptyState);
  if (store.kept.live_since_ms === null) {
    await store.change((state) => {
      state.live_since_ms = Math.floor(now() / 1000) * 1000;
    });
  }
  const accounts = new Accounts(store, now, options.accounts ?? accountsFromSettings());
  const recording = once(() => readRecording(dataDir));
  const show = (call: Call, recorded: Recording) =>
    openSession(call.params.session!, call.reader, call.now, recorded, store.kept);

  const ofSession =
    (answer: (session: Session, call: Call) => unknown): Handler =>
    async (call) =>
      answer(show(call, await recording()), call);
  const edits = new EditRoutes(store, async (call) => show(call, await recording()));

  const router = makeRouter({
    ...authRoutes(accounts),
    ...listRoutes(recording, () => store.kept),
    'GET /sessions/:session/bounds': ofSession(bounds),
    'GET /sessions/:session/status': ofSession(status),
    'GET /sessions/:session/boats': ofSession(boats),
    'GET /sessions/:session/window': ofSession(makeTrackWindow()),
    'GET /sessions/:session/accuracy-at': ofSession(accuracyAt),
    'GET /sessions/:session/activity': ofSession(activity),
    'GET /sessions/:session/imu-jolts/:file': ofSession(joltFile),
    'GET /sessions/:session/jolts/live': ofSession(liveJolts),
    'GET /sessions/:session/course': ofSession(course),
    'GET /sessions/:session/race-line': ofSession(raceLine),
    'GET /sessions/:session/gates': ofSession(gates),
    'GET /sessions/:session/race': ofSession(race),
    'GET /sessions/:session/wind-at': ofSession(windAt),
    'GET /sessions/:session/wavefield': ofSession(waveField),
    'GET /sessions/:session/windfield': ofSession(windField),
    'GET /sessions/:session/water-area': ofSession(waterArea),
    'GET /sessions/:session/captures': ofSession(() => ({ captures: [] })),
    'GET /sessions/:session/videos': ofSession(() => ({ videos: [], can_add: false, locked: 0 })),
    'GET /sessions/:session/access': ofSession(edits.access),
    'PATCH /sessions/:session/boats/:boat': ofSession(edits.boat),
    'PUT /sessions/:session/sail-end': ofSession(edits.cut('sail_end_ms')),
    'PUT /sessions/:session/sail-start': ofSession(edits.cut('sail_start_ms')),
    'GET /sessions/:session/wind-manual': ofSession(edits.wind),
    'POST /sessions/:session/wind-manual': ofSession(edits.setWind),
    'POST /sessions/:session/wind-manual/undo': ofSession(edits.undoWind),
  });
  return { router, accounts, now };
}

/** Runs a task on the first call and shares its result; one that failed is tried again. */
function once<T>(task: () => Promise<T>): () => Promise<T> {
  let running: Promise<T> | null = null;
  return () => {
    running ??= task().catch((error) => {
      running = null;
      throw error;
    });
    return running;
  };
}
