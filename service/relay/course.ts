import { classOf, legLength } from '#race/sim/classes';
import { along, legsOf, lengthsOf } from '#race/sim/course';
import type { Course, Pair, Point } from '#race/sim/types';
import type { CourseMessage } from '#race/wire/course';

/** Shares of the class's own windward leg that a course may have: the water shortens some. */
const LEG = { least: 0.45, most: 1.1 };
/** Least way down to the gate, in windward legs. */
const GATE_BELOW = 0.2;

/** A course as the relay needs it to judge a race, from what a screen told of it; null for one that no game lays. */
export function courseFrom(message: CourseMessage, clsId: string): Course | null {
  const { fmt, laps, side, r } = message;
  const [pin, boat, W, G1, G2] = [message.pin, message.boat, message.w, message.g1, message.g2].map(
    pointOf,
  ) as [Point, Point, Point, Point, Point];
  const lineM = distance(pin, boat);
  const c: Pair = [(boat.x - pin.x) / lineM, (boat.z - pin.z) / lineM];
  const frame = { origin: middle(pin, boat), c, u: [c[1], -c[0]] as Pair };
  const up = ({ x, z }: Point) => along(frame as Course, x, z);
  const L = up(W);
  const alongOf: Record<string, number> = { W: L, gate: up(middle(G1, G2)), line: 0 };
  const cls = classOf(clsId);
  const usual = legLength(cls, fmt);
  if (!(L >= LEG.least * usual && L <= LEG.most * usual && alongOf['gate']! < -GATE_BELOW * L)) return null;

  const legs = legsOf(fmt, laps).map((leg) =>
    leg.kind === 'round' && side === 's' ? { ...leg, side: 'stbd' as const } : leg,
  );
  return {
    ...frame,
    twd: 0,
    L,
    lineM,
    laps,
    fmt,
    lapCode: fmt === 'quick' ? 0 : laps,
    marks: { W: { ...W, id: 'W', name: '', kind: 'windward' } },
    legs,
    len: lengthsOf(legs, alongOf),
    alongOf,
    gateHalf: distance(G1, G2) / 2,
    detectR: r / 10,
    zoneR: 0,
  };
}

function pointOf([x = 0, z = 0]: number[]): Point {
  return { x: x / 10, z: z / 10 };
}

function middle(a: Point, b: Point): Point {
  return { x: (a.x + b.x) / 2, z: (a.z + b.z) / 2 };
}

function distance(a: Point, b: Point): number {
  return Math.hypot(a.x - b.x, a.z - b.z);
}
