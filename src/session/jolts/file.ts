import { isRecord } from '#base/checks';
import { clamp } from '#base/numbers';
import { AnswerError } from '#base/readwhole';
import { tryAgain } from '#base/tryagain';
import { type RequestHeaders, request } from '../request';
import type { JoltMap, JumpRecord } from '../types';

/** Bounds of the time a crew takes to cross the boat. */
export const CROSS_MIN_MS = 400;
export const CROSS_MAX_MS = 900;
/** A phone's jump that turns the boat less than this flips no boom, degrees. */
export const TURN_MIN = 25;
/** Source tag of the jumps that phones report while the session runs. */
export const PHONE_SOURCE = 'phone-live';
export const FILE_SOURCE = 'hourly';

const DEFAULT_STEP_MS = 50;
/** Degrees per stored heel unit. */
const DEFAULT_SCALE = 0.1;
/** No boat heels further, degrees. */
const UPSIDE_DOWN = 180;

export function joltsUrl(session: string, base = ''): string {
  const id = encodeURIComponent(session);
  return `${base}/v1/sessions/${id}/imu-jolts/${id}.json`;
}

type JoltsQuestion = [
  session: string,
  read?: typeof fetch,
  where?: { base?: string; headers?: RequestHeaders },
];

/** The session's crew jolts; null when it has none, whatever the reason. */
export function loadJolts(...question: JoltsQuestion): Promise<JoltMap | null> {
  return readJolts(...question).catch(() => null);
}

/** Like `loadJolts`, but tries again until the service answers. */
export function awaitJolts(...question: JoltsQuestion): Promise<JoltMap | null> {
  return tryAgain(() => readJolts(...question)).catch(() => null);
}

function readJolts(
  ...[session, read, { base = '', headers = {} } = {}]: JoltsQuestion
): Promise<JoltMap | null> {
  const take = async (answer: Response) => {
    if (!answer.ok) throw new AnswerError(session, answer.status);
    // A missing file may come back as the site's own page, with a success status.
    if (/html/i.test(answer.headers.get('content-type') ?? '')) return null;
    const jolts = parseJolts(await answer.json());
    return jolts.size ? jolts : null;
  };
  return request(joltsUrl(session, base), take, { headers, read, cache: 'no-store' });
}

/** Each boat's jumps sorted by window start. An incomplete entry is left out, the others stay. */
export function parseJolts(file: unknown): JoltMap {
  const jolts: JoltMap = new Map();
  if (!isRecord(file)) return jolts;
  const step = positive(file.step_ms) ?? DEFAULT_STEP_MS;
  const scale = positive(file.scale) ?? DEFAULT_SCALE;
  for (const row of rowsOf(file.boats)) {
    if (!isRecord(row) || !row.boat) continue;
    const boat = String(row.boat);
    const src = String(row.src || file.src || FILE_SOURCE);
    const windows = rowsOf(row.heel20);
    const records = rowsOf(row.jumps)
      .map((jump, i) => parseJump(jump, windows[i], { step, scale, src }))
      .filter((record) => record !== null);
    // One row per phone: a boat may come twice.
    if (records.length) jolts.set(boat, [...(jolts.get(boat) ?? []), ...records]);
  }
  for (const records of jolts.values()) records.sort((a, b) => a.w0 - b.w0);
  return jolts;
}

export function rowsOf(value: unknown): unknown[] {
  return Array.isArray(value) ? value : [];
}

function parseJump(
  jump: unknown,
  window: unknown,
  { step, scale, src }: { step: number; scale: number; src: string },
): JumpRecord | null {
  if (!isRecord(jump) || !isRecord(window)) return null;
  const t0 = numberOf(jump.t0_ms);
  const t1 = numberOf(jump.t1_ms);
  const w0 = numberOf(window.t0_ms);
  const heel = rowsOf(window.h);
  if (t0 === null || t1 === null || w0 === null || heel.length < 2) return null;

  const mid = (t0 + t1) / 2;
  const halfCrossing = clamp(t1 - t0, CROSS_MIN_MS, CROSS_MAX_MS) / 2;
  const kind = jump.kind ? String(jump.kind) : null;
  const roll = kind === 'roll';
  const from = roll || !jump.boom_from ? null : sideOf(jump.boom_from);
  const to = roll || !jump.boom_to ? null : sideOf(jump.boom_to);
  const turn = numberOf(jump.turn_deg);
  return {
    t0,
    t1,
    w0,
    w1: w0 + (heel.length - 1) * step,
    step,
    h: heelSamples(heel, scale),
    from,
    to,
    flip: from !== null && to !== null && from !== to,
    heelFrom: sideOf(jump.from_side),
    heelTo: sideOf(jump.to_side),
    roll,
    heelPeak: roll ? numberOf(jump.heel_peak) : null,
    c0: mid - halfCrossing,
    c1: mid + halfCrossing,
    mid,
    peak: numberOf(jump.peak_rate_dps) ?? undefined,
    kind,
    src,
    id: (jump.id as string | number | undefined) ?? null,
    state: jump.state ? String(jump.state) : null,
    turn,
    needBoom: src === PHONE_SOURCE && kind === 'jump' && !jump.boom_from && Math.abs(turn ?? 0) >= TURN_MIN,
    off: 0,
  };
}

/** A missing or impossible sample repeats the one before it. */
function heelSamples(stored: unknown[], scale: number): Float32Array {
  const heel = new Float32Array(stored.length);
  let last = 0;
  for (const [i, value] of stored.entries()) {
    const degrees = (numberOf(value) ?? Number.NaN) * scale;
    if (Math.abs(degrees) <= UPSIDE_DOWN) last = degrees;
    heel[i] = last;
  }
  return heel;
}

function sideOf(word: unknown): 1 | -1 {
  return word === 'port' ? -1 : 1;
}

function numberOf(value: unknown): number | null {
  return typeof value === 'number' && Number.isFinite(value) ? value : null;
}

function positive(value: unknown): number | null {
  const number = numberOf(value);
  return number !== null && number > 0 ? number : null;
}
