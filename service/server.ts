import { randomBytes } from 'node:crypto';
import type { IncomingMessage, ServerResponse } from 'node:http';
import type { Duplex } from 'node:stream';
import { type Account, Accounts, accountsFromSettings, userIdOf } from './account/accounts';
import { accountRoutes } from './account/routes';
import { digest } from './account/seal';
import { sampleShareLinks } from './catalog';
import { absurd, Faults } from './faults';
import { Refusal, readRecord, sendJson, sendPreflight, sendRefusal } from './http';
import { readerOf } from './reader';
import { readRecording } from './recording';
import { gameRoutes } from './relay/account';
import { addressOf } from './relay/address';
import { Pass } from './relay/pass';
import { Relay } from './relay/relay';
import type { RoomTimes } from './relay/room';
import { relayRoutes } from './relay/routes';
import { makeRouter, type Router } from './router';
import { editRoutes } from './session/edits';
import { manualWindRoutes } from './session/manualwind';
import { readPhotos, sendPhoto } from './session/photos';
import { readRoutes } from './session/reads';
import { listRoutes } from './sessionstore/lists';
import { manageRoutes } from './sessionstore/manage';
import { mergeRoutes } from './sessionstore/merging';
import { Sessions } from './sessionstore/sessions';
import { shareRoutes } from './sessionstore/sharing';
import type { State } from './state';
import { Store } from './store';
import { Films } from './videos/films';
import { readClips } from './videos/recorded';
import { videoRoutes } from './videos/routes';
import { uploadRoutes } from './videos/uploads';

export interface ServiceOptions {
  /** The sample session, as its maker wrote it. */
  dataDir: string;
  /** The photos taken in it, if there are any. */
  photosDir: string;
  /** The clips filmed in it, if there are any. */
  clipsDir: string;
  /** The venues' files; a session's water is outlined from them. */
  venuesDir: string;
  /** Where everything that people write is kept. */
  storeDir: string;
  now?: () => number;
  accounts?: Account[];
  /** Opens /v1/_faults, by which tests order trouble. */
  faults?: boolean;
  /** How long live rooms wait for what. */
  roomTimes?: Partial<RoomTimes>;
  /** The time in live rooms, epoch ms. */
  roomClock?: () => number;
}

/** Where the project's makers put what the service shows. */
export const madeData = {
  dataDir: '.cache/data',
  photosDir: '.cache/photos',
  clipsDir: '.cache/clips',
  venuesDir: '.cache/public/3dnew/venues',
};

/** The local stand-in for the service and the game's relay. */
interface Service {
  /** Answers everything below /v1 and /race/api, and says whether it did. */
  (req: IncomingMessage, res: ServerResponse): Promise<boolean>;
  /** Takes requests for sockets of live rooms, and says whether it was one. */
  upgrade(req: IncomingMessage, socket: Duplex, head: Buffer): boolean;
  /** Hangs up on everybody in live rooms. */
  hangUp(): void;
}

const ROOMS = /^\/race\/ws(\?|$)/;

/** Opens the store; one that can't be used fails here, with a sentence for whoever starts the service. */
export async function createService(options: ServiceOptions): Promise<Service> {
  const faults = options.faults ? new Faults() : null;
  const { router, accounts, store, films, relay, now } = await openService(options);

  const answer = async (req: IncomingMessage, res: ServerResponse) => {
    const [address = '', query = ''] = (req.url ?? '').split(/\?(.*)/s);
    if (!/^\/(v1|race\/api)\//.test(address)) return false;
    const path = address.replace(/^\/v1/, '');
    try {
      if (req.method === 'OPTIONS') sendPreflight(res);
      else if (faults && path === '/_faults') await faults.control(req, res);
      else {
        const struck = await faults?.strike(`${path}?${query}`, res);
        if (struck === true) return true;
        if (req.method === 'GET' && path.startsWith('/photos/')) {
          sendPhoto(req, res, options.photosDir, path.slice('/photos'.length));
          return true;
        }
        if (req.method === 'GET' && path.startsWith('/videos/')) {
          films.send(req, res, `${path}?${query}`, now());
          return true;
        }
        const { handler, params } = router(req.method ?? 'GET', path);
        const answer = await handler({
          params,
          query: new URLSearchParams(query),
          address: addressOf(req),
          reader: readerOf(req.headers, accounts, store.kept),
          now: now(),
          site: req.headers.origin ?? `http://${req.headers.host}`,
          body: () => readRecord(req),
          stream: req,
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

  const upgrade = (req: IncomingMessage, socket: Duplex, head: Buffer) => {
    if (!ROOMS.test(req.url ?? '')) return false;
    relay.open(req, socket, head);
    return true;
  };

  return Object.assign(answer, { upgrade, hangUp: () => relay.close() });
}

interface Opened {
  router: Router;
  accounts: Accounts;
  store: Store<State>;
  films: Films;
  relay: Relay;
  now: () => number;
}

async function openService(options: ServiceOptions): Promise<Opened> {
  const now = options.now ?? Date.now;
  const store = await Store.open(options.storeDir, stateAt(now()));
  // Written at once: the recording on the water must not start over when the service does.
  await store.change(() => {});
  const accounts = new Accounts(store, now, options.accounts ?? accountsFromSettings());
  const sample = once(async () => {
    const [photos, clips] = await Promise.all([readPhotos(options.photosDir), readClips(options.clipsDir)]);
    return { ...(await readRecording(options.dataDir)), photos, clips };
  });
  const sessions = new Sessions(store, sample);
  const pass = new Pass(store, now);
  const films = new Films(store, options.clipsDir, options.storeDir);
  const router = makeRouter({
    ...accountRoutes(accounts, store),
    ...listRoutes(sessions, accounts),
    ...manageRoutes(sessions),
    ...mergeRoutes(sessions),
    ...shareRoutes(sessions, accounts),
    ...readRoutes(sessions, options.venuesDir),
    ...editRoutes(sessions),
    ...manualWindRoutes(sessions),
    ...videoRoutes(sessions, films),
    ...uploadRoutes(sessions, films),
    ...relayRoutes(store, pass),
    ...gameRoutes(store),
  });
  return {
    router,
    accounts,
    store,
    films,
    relay: new Relay(pass, options.roomTimes, options.roomClock),
    now,
  };
}

/** What is kept when nobody has written anything yet. */
function stateAt(now: number): State {
  const links = sampleShareLinks.map(({ token, session_id, by, revoked }, i) => {
    const link = { session_id, token_hash: digest(token), created_ms: now, by: userIdOf(by) };
    return [`sample-${i + 1}`, { ...link, revoked_ms: revoked ? now : null }];
  });
  return {
    secret: randomBytes(32).toString('hex'),
    tokens: {},
    used_codes: [],
    profiles: {},
    edits: {},
    merges: [],
    share_links: Object.fromEntries(links),
    places: [],
    games: {},
    uploads: {},
    live_since_ms: Math.floor(now / 1000) * 1000,
  };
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
