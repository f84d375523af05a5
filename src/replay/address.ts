import { finiteNumber } from '#base/numbers';
import { pagePath } from '#base/pagepath';
import type { Span } from '#base/span';
import { layersToAddress } from '#views/layers/choice';
import { isHome } from './opening/frontdoor';
import { type Prefs, readPrefs } from './opening/prefs';
import type { ShareContact } from './opening/viewmode';
import type { ReplayPage } from './page';

/** What the address says the viewer is looking at, read once at the start. Texts are checked where they are used. */
export interface UrlState {
  session: string;
  boat: string;
  /** An older link's boat; it wins over `boat`. */
  inBoat: string;
  /** The moment, epoch ms; 0 when none is given. */
  t: number;
  seat: string;
  view: '2d' | '3d';
  /** The page is the site's front door. */
  home: boolean;
  zoom: string;
  /** The page runs in the Android app. */
  app: boolean;
  /** A stretch of time to play over and over, such as one tack, as texts. */
  t0: string;
  t1: string;
  /** Boats that the viewer hid, joined by commas; null for the default ones. */
  hide: string | null;
  /** The boat list's filter. */
  filter: string;
  /** "boat": the timeline's bars are the viewer's boat's own. */
  hist: string;
  /** The page was following a live session. */
  live: boolean;
  /** The 2D map opens on the whole fleet. */
  fleet: boolean;
  /** The compass stays open. */
  nav: boolean;
  /** A share link's token. */
  share: string;
  prefs: Prefs;

  /** A share link shows the sailors' own names. */
  reveal: boolean;
  contact: ShareContact | null;
  /** The stretch played over and over right now. */
  span: Span | null;
}

/** Reads the address: what stands behind its "#" wins over its query. */
export function readUrlState(): UrlState {
  const query = new URLSearchParams(location.search);
  const hash = new URLSearchParams(location.hash.slice(1));
  const get = (key: string) => hash.get(key) || query.get(key) || '';
  const home = isHome(location.pathname, query.get('home'));
  return {
    session: get('session'),
    boat: get('boat'),
    inBoat: get('in'),
    t: finiteNumber(get('t')) || finiteNumber(get('at')) || 0,
    seat: get('seat'),
    view: startView(get('view'), home),
    home,
    zoom: get('zoom'),
    app: get('app') === '1',
    t0: get('t0'),
    t1: get('t1'),
    hide: hash.get('hide') ?? query.get('hide'),
    filter: get('filter'),
    hist: get('hist'),
    live: get('live') === '1',
    fleet: get('fleet') === '1',
    nav: get('nav') === '1',
    share: query.get('share') || hash.get('share') || '',
    prefs: readPrefs(get),
    reveal: false,
    contact: null,
    span: null,
  };
}

function startView(view: string, home: boolean): UrlState['view'] {
  if (view === '2d' || view === '3d') return view;
  return home ? '2d' : '3d';
}

/** Keeps the address in step, so that a reload or a copied link opens the same view. */
export function writeAddress(page: ReplayPage): void {
  history.replaceState(history.state, '', `${pagePath()}${location.search}#${addressHash(page)}`);
}

function addressHash(page: ReplayPage): string {
  const { url } = page;
  const { prefs, span } = url;
  const values: Record<string, string | false | null | undefined> = {
    session: url.session,
    boat: page.my.id,
    t: String(Math.round(page.clock.t)),
    seat: page.cameras.seat,
    view: page.mode,
    tail: page.tails.mode,
    app: url.app && '1',
    fleet: url.fleet && '1',
    t0: span && String(Math.round(span[0])),
    t1: span && String(Math.round(span[1])),
    hide: page.hidden.forAddress(),
    filter: url.filter !== 'all' && url.filter,
    hist: url.hist === 'boat' && 'boat',
    zoom: page.timeline.zoom !== 'all' && page.timeline.zoom,
    live: page.live.mode === 'follow' && '1',
    track: prefs.track,
    units: prefs.units,
    labels: prefs.labels === '0' && '0',
    rings: prefs.rings === '1' && '1',
    marks: prefs.marks === '0' && '0',
    layers: layersToAddress(prefs.layers),
  };
  const hash = new URLSearchParams();
  for (const [key, value] of Object.entries(values)) {
    if (typeof value === 'string') hash.set(key, value);
  }
  return hash.toString();
}
