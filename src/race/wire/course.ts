import { type Checked, maybe, oneOf, record, text, whole, wholes } from '#base/checks';
import { clamp } from '#base/numbers';
import type { Course, Point } from '#race/sim/types';
import { ENV_RE } from './rooms';

const FARTHEST_DM = 200_000;
const place = wholes([
  [-FARTHEST_DM, FARTHEST_DM],
  [-FARTHEST_DM, FARTHEST_DM],
]);

/** A course as the screens tell it to the relay: marks in whole decimetres. */
export const isCourse = record({
  fmt: oneOf('quick', 'full'),
  laps: oneOf(1, 2),
  /** The side that the windward mark is left on. */
  side: oneOf('p', 's'),
  /** Within this of a mark a boat is rounding it, decimetres. */
  r: whole(1, 2000),
  pin: place,
  boat: place,
  w: place,
  g1: place,
  g2: place,
  /** The room's wind and time of day, as the screen has them. */
  env: maybe(text(ENV_RE)),
});
export type CourseMessage = Checked<typeof isCourse>;

export function courseMsg({ fmt, laps, legs, marks, detectR }: Course): CourseMessage {
  const { pin, boat, W, G1, G2 } = marks;
  const isQuick = fmt === 'quick';
  return {
    fmt: isQuick ? 'quick' : 'full',
    laps: isQuick ? 1 : (clamp(laps, 1, 2) as 1 | 2),
    side: legs.find(({ kind }) => kind === 'round')?.side === 'stbd' ? 's' : 'p',
    r: Math.round(10 * detectR),
    pin: placeOf(pin),
    boat: placeOf(boat),
    w: placeOf(W),
    g1: placeOf(G1),
    g2: placeOf(G2),
  };
}

function placeOf(mark: Point | undefined): number[] {
  return mark ? [Math.round(10 * mark.x), Math.round(10 * mark.z)] : [0, 0];
}
