import { wrap360 } from '#base/geo';
import { clamp } from '#base/numbers';
import type { ClassId, Ghost } from '../types';
import { fromBase64Url, R, toBase64Url, W } from './bytes';

/** Most characters of a code in a shared link, and of one kept on the device. */
export const SHARE_MAX = 12000;
export const STORE_MAX = 60000;
/** A code names a class by its number here. Links keep theirs for good: a new class takes the next one. */
const CLASS_NUMBERS: Readonly<Record<ClassId, number>> = { optimist: 0, ilca: 1, platu: 2 };

const VERSION = 1;
const MOST_SAMPLES = 50000;
const VENUE_MAX = 40;
const HALF_DEGREES = 720;
const MOST_HEEL = 90;
/** A shared ghost keeps every so many samples, as few as its link needs. */
const THINNINGS = [1, 2, 4, 8];

/** A ghost as a short text: every sample as its step from the one before. */
export function encode(ghost: Ghost, every = 1): string {
  const n = Math.ceil(ghost.x.length / every);
  const venue = cleanVenue(ghost.venue);
  const out = new W();
  out.u8(VERSION);
  out.vu((ghost.rate / every) * 1000);
  out.vu(typeof ghost.laps === 'number' ? ghost.laps : 1);
  out.vu(CLASS_NUMBERS[ghost.cls as ClassId] ?? 0);
  out.u32(ghost.seed);
  out.u8(venue.length);
  for (let i = 0; i < venue.length; i++) out.u8(venue.charCodeAt(i));
  out.vs(ghost.t0 * 10);
  out.vu((ghost.finish ?? 0) * 10);
  out.vu(n);

  let x = Math.round((ghost.x[0] ?? 0) * 10);
  let z = Math.round((ghost.z[0] ?? 0) * 10);
  let heading = 0;
  out.vs(x);
  out.vs(z);
  for (let i = 0; i < ghost.x.length; i += every) {
    const nextX = Math.round(ghost.x[i]! * 10);
    const nextZ = Math.round(ghost.z[i]! * 10);
    const nextHeading = Math.round(ghost.h[i]! * 2);
    out.vs(nextX - x);
    out.vs(nextZ - z);
    out.vs(shortWay(nextHeading - heading, HALF_DEGREES));
    out.vs(clamp(ghost.heel[i]!, -MOST_HEEL, MOST_HEEL));
    out.vs(clamp(ghost.boom[i]!, -MOST_HEEL, MOST_HEEL));
    x = nextX;
    z = nextZ;
    heading = nextHeading;
  }
  return toBase64Url(out.b);
}

/** Fails on whatever is not a ghost's code; codes come in links from anybody. */
export function decode(code: unknown): Ghost {
  if (typeof code !== 'string' || code.length > 2 * STORE_MAX) throw new Error('ghost: too long');
  const from = new R(fromBase64Url(code));
  if (from.u8() !== VERSION) throw new Error('ghost: version');
  const rate = from.vu() / 1000;
  const laps = from.vu();
  const cls = classNumbered(from.vu());
  const seed = from.u32();
  const venue = cleanVenue(String.fromCharCode(...Array.from({ length: from.u8() }, () => from.u8())));
  const t0 = from.vs() / 10;
  const finish = from.vu() / 10 || null;
  const n = from.vu();
  if (!(rate > 0) || n > MOST_SAMPLES) throw new Error('ghost: header');

  const ghost: Ghost = { venue, cls, seed, laps, rate, t0, finish, x: [], z: [], h: [], heel: [], boom: [] };
  let x = from.vs();
  let z = from.vs();
  let heading = 0;
  for (let i = 0; i < n; i++) {
    x += from.vs();
    z += from.vs();
    heading += from.vs();
    ghost.x.push(x / 10);
    ghost.z.push(z / 10);
    ghost.h.push(wrap360(heading / 2));
    ghost.heel.push(from.vs());
    ghost.boom.push(from.vs());
  }
  return ghost;
}

function classNumbered(number: number): ClassId {
  const ids = Object.keys(CLASS_NUMBERS) as ClassId[];
  return ids.find((id) => CLASS_NUMBERS[id] === number) ?? 'optimist';
}

/** A code short enough for a link, thinned as far as it must be, or null. */
export function shareCode(ghost: Ghost, max = SHARE_MAX): string | null {
  for (const every of THINNINGS) {
    const code = encode(ghost, every);
    if (code.length <= max) return code;
  }
  return null;
}

/** Of a difference within one turn, the way round that is at most half of it. */
export function shortWay(difference: number, turn: number): number {
  if (difference > turn / 2) return difference - turn;
  return difference < -turn / 2 ? difference + turn : difference;
}

/** Needed for names from strangers' codes too: they go into addresses and keys. */
function cleanVenue(venue: string): string {
  return venue.replace(/[^\w.-]/g, '').slice(0, VENUE_MAX);
}
