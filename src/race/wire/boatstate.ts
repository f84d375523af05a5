import { wrap360 } from '#base/geo';
import { clamp } from '#base/numbers';
import type { RaceBoat, RemoteSample } from '#race/sim/types';

type Range = readonly [low: number, high: number];

/** A boat's state crosses the network as whole numbers in this order, so that it takes a few dozen bytes. */
const FIELDS = {
  /** Race time, ms. */
  t: [-70_000, 1_560_000],
  /** Decimetres. */
  x: [-200_000, 200_000],
  z: [-200_000, 200_000],
  /** Tenths of a degree. */
  hdg: [0, 3599],
  heel: [-90, 90],
  boom: [-90, 90],
  /** Centimetres a second. */
  v: [0, 3000],
  leg: [0, 20],
  flags: [0, 31],
} satisfies Record<string, Range>;

export const STATE_RANGES: readonly Range[] = Object.values(FIELDS);

export const FLAGS = { spinnaker: 1, capsized: 2, ocs: 4, penalty: 8, finished: 16 };

type Sailed = Pick<RaceBoat, 'st' | 'p' | 'pen'>;

export function pack({ st, p, pen }: Sailed, raceSeconds: number): number[] {
  const flags =
    (st.spin ? FLAGS.spinnaker : 0) |
    (st.capsized > 0 ? FLAGS.capsized : 0) |
    (p.ocs ? FLAGS.ocs : 0) |
    (pen ? FLAGS.penalty : 0) |
    (p.finished !== null ? FLAGS.finished : 0);
  const { x, z, hdg, heel, boom, v } = st;
  const exact = [1000 * raceSeconds, 10 * x, 10 * z, 10 * wrap360(hdg), heel, boom, 100 * v, p.leg, flags];
  return exact.map((value, i) => {
    const [low, high] = STATE_RANGES[i]!;
    return clamp(Math.round(Number.isFinite(value) ? value : 0), low, high);
  });
}

/** Reads a boat's id on the relay and its state. */
export function unpack(entry: readonly number[]): [id: number, sample: RemoteSample] {
  const [id, t, x, z, hdg, heel, boom, v, leg, flags] = entry as [number, ...Nine];
  return [id, { t: t / 1000, x: x / 10, z: z / 10, hdg: hdg / 10, heel, boom, v: v / 100, leg, flags }];
}

type Nine = [number, number, number, number, number, number, number, number, number];
