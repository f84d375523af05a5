import type { Api } from './api';
import { readSometime } from './api/sometime';
import type { Activity, ActivityPiece, CourseItems, LineEnd } from './types';

/** The course as the service gives it. */
export interface CourseRecord {
  marks?: {
    id?: string | null;
    name?: string | null;
    lat?: number | null;
    lon?: number | null;
    kind?: string | null;
    boat_id?: string | null;
    /** 'stbd', or anything else for port. */
    rounding?: string | null;
  }[];
  /** 'start', the marks' ids in the order they are rounded, 'finish'. */
  sequence?: string[] | null;
  laps?: number | null;
}

export interface RaceLine {
  aLat?: number | null;
  aLon?: number | null;
  bLat?: number | null;
  bLon?: number | null;
}

/** A gate's end: a fixed place, or the boat that holds it. */
export interface GateEnd {
  lat?: number | null;
  lon?: number | null;
  boat?: string | null;
}

interface Gate {
  a?: GateEnd | null;
  b?: GateEnd | null;
}

export interface Gates {
  start?: Gate | null;
  /** 'same': the finish is the start line. */
  finish?: Gate | 'same' | null;
}

/** What each boat was doing; null when it is not known, whatever the reason. */
export async function loadActivity(api: Pick<Api, 'json'>, fresh = false): Promise<Activity | null> {
  try {
    return soundActivity(await api.json<Activity | null>('/activity', { cache: !fresh }));
  } catch {
    return null;
  }
}

/** Like `loadActivity`, but tries again until the service answers. */
export async function awaitActivity(api: Pick<Api, 'json'>): Promise<Activity | null> {
  return soundActivity(await readSometime<Activity>(api, '/activity'));
}

function soundActivity(answer: Activity | null): Activity | null {
  return answer?.timelines ? answer : null;
}

export function activityAt(
  activity: Activity | null | undefined,
  boat: string,
  t: number,
): ActivityPiece | null {
  return activity?.timelines[boat]?.find(({ t0_ms, t1_ms }) => t0_ms <= t && t <= t1_ms) ?? null;
}

/** Whether the boat was towed, carried or the like: nothing that counts as sailing. */
export function isExcluded(activity: Activity | null | undefined, boat: string, t: number): boolean {
  const kind = activityAt(activity, boat, t)?.kind;
  return kind !== undefined && activity?.rules?.[kind]?.distance === 'excluded';
}

/** One list of marks and one of lines. Where gates are set they replace the race line, even if their ends
 *  have no position. */
export function courseItems(
  course: CourseRecord | null | undefined,
  line: RaceLine | null | undefined,
  gates: Gates | null | undefined,
): CourseItems {
  return { marks: marksOf(course), lines: linesOf(line, gates) };
}

function marksOf(course: CourseRecord | null | undefined): CourseItems['marks'] {
  return (course?.marks ?? [])
    .filter((mark) => Number.isFinite(mark.lat) || mark.boat_id)
    .map(({ id, name, lat, lon, kind, boat_id }) => ({
      name: name || id || 'mark',
      lat: lat ?? null,
      lon: lon ?? null,
      boat: kind === 'buoy' ? (boat_id ?? null) : null,
    }));
}

function linesOf(line: RaceLine | null | undefined, gates: Gates | null | undefined): CourseItems['lines'] {
  const start = gates?.start;
  if (start?.a && start.b) {
    const finish = gates?.finish === 'same' ? null : gates?.finish;
    return [...lineBetween('start', start.a, start.b), ...lineBetween('finish', finish?.a, finish?.b)];
  }
  if (!line) return [];
  return lineBetween('start', { lat: line.aLat, lon: line.aLon }, { lat: line.bLat, lon: line.bLon });
}

function lineBetween(
  kind: 'start' | 'finish',
  a: GateEnd | null | undefined,
  b: GateEnd | null | undefined,
): CourseItems['lines'] {
  const from = placeEnd(a);
  const to = placeEnd(b);
  return from && to ? [{ kind, a: from, b: to }] : [];
}

function placeEnd(end: GateEnd | null | undefined): LineEnd | null {
  if (!end) return null;
  const lat = end.lat ?? undefined;
  const lon = end.lon ?? undefined;
  if (end.boat) return { boat: end.boat, lat, lon };
  return Number.isFinite(lat) && Number.isFinite(lon) ? { lat, lon } : null;
}
