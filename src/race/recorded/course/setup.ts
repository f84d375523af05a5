import { finiteNumber } from '#base/numbers';
import type { CourseRecord, GateEnd, Gates, RaceLine } from '#session/activity';

/** What the committee set up for a session's race; each null where nothing was. */
export interface RaceSetup {
  /** Epoch ms. */
  gunMs: number | null;
  course: CourseRecord | null;
  line: RaceLine | null;
  gates: Gates | null;
}

/** The start sequence as the service gives it. */
export interface RaceRecord {
  /** The committee's correction. */
  gun_override_ms?: unknown;
  gun_ms?: unknown;
  state?: unknown;
  start_at_ms?: unknown;
}

type LineEnds = [GateEnd, GateEnd];

export function gunOf(answer: { race?: RaceRecord | null } | RaceRecord | null): number | null {
  const race = answer && 'race' in answer ? answer.race : (answer as RaceRecord | null);
  if (!race) return null;
  const times = [race.gun_override_ms, race.gun_ms, race.state === 'started' ? race.start_at_ms : null];
  return times.map(finiteNumber).find(Boolean) ?? null;
}

/** The ends of the start line and of the finish, which may be the same or none. Set gates win over the race line. */
export function lineEnds(
  line: RaceLine | null,
  gates: Gates | null,
): { start: LineEnds; finish: LineEnds | 'same' | null } | null {
  const start = gates?.start;
  if (gates && start?.a && start.b) {
    const { finish } = gates;
    const own = finish && finish !== 'same' && finish.a && finish.b;
    return {
      start: [start.a, start.b],
      finish: own ? [finish.a!, finish.b!] : finish === null ? null : 'same',
    };
  }
  if (!Number.isFinite(line?.aLat) || !Number.isFinite(line?.bLat)) return null;
  const { aLat, aLon, bLat, bLon } = line!;
  return {
    start: [
      { lat: aLat, lon: aLon },
      { lat: bLat, lon: bLon },
    ],
    finish: 'same',
  };
}
