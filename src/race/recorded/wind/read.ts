import { wrap360 } from '#base/geo';
import { finiteNumber } from '#base/numbers';
import type { Span } from '#base/span';
import { tryAgain, WHILE_WAITING } from '#base/tryagain';
import type { Api } from '#session/api';
import type { RecordedWindPoint } from './series';

/** What is known of a session's wind over a span. */
export interface WindReadings {
  /** Empty where nothing is known. */
  series: RecordedWindPoint[];
  /** The text that says so. */
  note: 'sessWindRec' | 'sessWindFleet' | 'sessWindNone';
  /** Where the readings come from, in the service's words. */
  source: string;
}

interface WindAnswer {
  wind?: { twd?: unknown; mps?: unknown } | null;
  label?: unknown;
}

interface FleetWindAnswer {
  global?: { wind?: unknown; conf?: unknown } | null;
}

const READINGS = { everyMs: 300_000, most: 12 };
/** Anything above is no wind but a mistake, m/s. */
const STRONGEST = 60;
/** What the boats' own tacks tell: over so many seconds, trusted from that confidence on, with a guess at the speed. */
const FROM_FLEET = { seconds: 600, trusted: 0.35, tws: 4 };

/** The stations' wind at the fleet, else the direction that the fleet's own tacks give. Never fails. */
export async function readWind(
  api: Api,
  [lat, lon]: readonly [lat: number, lon: number],
  span: Span,
): Promise<WindReadings> {
  const place = `&lat=${lat.toFixed(4)}&lon=${lon.toFixed(4)}`;
  const answers = await Promise.all(
    windTimes(span).map(async (t) => ({
      t,
      answer: await read<WindAnswer>(api, `/wind-at?t=${t}${place}`),
    })),
  );
  const series = answers.flatMap(({ t, answer }) => {
    const twd = finiteNumber(answer?.wind?.twd);
    const mps = finiteNumber(answer?.wind?.mps);
    if (twd === null || mps === null || mps > STRONGEST) return [];
    return [{ t, twd: wrap360(twd), tws: Math.max(0, mps) }];
  });
  if (!series.length) return windFromFleet(api, span);
  const labels = answers.map(({ answer }) => answer?.label);
  const source = labels.find((label): label is string => typeof label === 'string' && label !== '');
  return { series, note: 'sessWindRec', source: source ?? '' };
}

/** Null where nothing is known. Tries again first, since a bad line must not pass for "no wind was recorded". */
function read<Answer>(api: Api, path: string): Promise<Answer | null> {
  return tryAgain(() => api.json<Answer | null>(path), WHILE_WAITING).catch(() => null);
}

/** Evenly over a span, both ends included. */
export function windTimes([from, to]: Span): number[] {
  const step = Math.max(READINGS.everyMs, (to - from) / (READINGS.most - 1));
  const times: number[] = [];
  for (let t = from; t < to && times.length < READINGS.most - 1; t += step) times.push(Math.round(t));
  return [...times, Math.round(to)];
}

async function windFromFleet(api: Api, [from, to]: Span): Promise<WindReadings> {
  const t = Math.round((from + to) / 2);
  const path = `/windfield?at=${t}&seconds=${FROM_FLEET.seconds}`;
  const answer = await read<FleetWindAnswer>(api, path);
  const twd = finiteNumber(answer?.global?.wind);
  const trust = finiteNumber(answer?.global?.conf) ?? 0;
  if (twd === null || trust < FROM_FLEET.trusted) return { series: [], note: 'sessWindNone', source: '' };
  return { series: [{ t, twd: wrap360(twd), tws: FROM_FLEET.tws }], note: 'sessWindFleet', source: '' };
}
