/*
 * Sails one boat along a scripted track before a `Committee` and compares the first message that
 * comes back with the verdict expected. `judge` joins the places of a track by straight lines, and
 * sends states, claim and ticks on one made-up clock. The cases differ in the track, a gap, a
 * delay or the moment of the claim.
 */
import { expect, test } from 'vitest';
import { CLASSES } from '#race/sim/classes';
import { layCourse } from '#race/sim/course';
import { openWater } from '#race/sim/watermap';
import { courseMsg } from '#race/wire/course';
import type { FromRelay } from '#race/wire/messages';
import { Committee } from './committee';

const GUN = 1_790_000_000_000;
const course = layCourse({ map: openWater(), cls: CLASSES.optimist, seed: 7, twd: 300, fmt: 'quick' })!;
const { L, origin, u, c } = course;

/** Where a boat is at which race second: metres upwind of the line, and to starboard of its middle. */
type Place = [t: number, up: number, right: number];

/**
 * 13 m in 10 s, the first 8 m below the line: it crosses about 1.15 s after the gun.
 */
const START: Place[] = [
  [-5, -8, 0],
  [5, 5, 0],
];
/**
 * Up with the mark to port, 6 m beyond it, and down on its other side.
 */
const ROUNDING: Place[] = [
  [75, L - 5, 8],
  [80, L + 6, 0],
  [85, L - 5, -8],
];
/**
 * The finish lies a quarter leg below the start line. From 1 m above it to 1 m below takes from
 * 130 to 131, hence the 130_500 expected.
 */
const HOME: Place[] = [
  [130, -0.25 * L + 1, 0],
  [131, -0.25 * L - 1, 0],
  [140, -0.25 * L - 20, 0],
];

interface Sailed {
  places: Place[];
  /** Race seconds in which no state comes through. */
  gap?: [from: number, to: number];
  /** How late everything comes, seconds. */
  late?: number;
  /**
   * Race second of the claim, which is also the time claimed. `NaN` equals no `t`, so then none is
   * made.
   */
  claim?: number;
}

/** What the relay says to a boat that sails so. */
function judge({ places, gap = [0, 0], late = 0, claim = 131 }: Sailed): FromRelay[] {
  const said: FromRelay[] = [];
  const voice = {
    tell: (message: FromRelay) => said.push(message),
    expel: () => said.push({ t: 'err', e: 'course' }),
  };
  const plan = { cls: 'optimist', seq: 30, gun: GUN, ai: 0, host: 1, courseHost: 1 } as const;
  const committee = new Committee(plan, voice);
  committee.enter(1, '7');
  // Player 1 is the `courseHost`, so the course is settled at once and the umpire can watch from
  // before the gun.
  committee.takeCourse(1, courseMsg(course), GUN - 30_000);
  // Whole tenths, divided afterwards, let `t === claim` hold exactly; adding up 0.1 would miss it.
  for (let ds = -50; ds <= 1400; ds++) {
    const t = ds / 10;
    const now = GUN + 1000 * (t + late);
    if (t === claim) committee.claim(1, 1000 * t, 0, now);
    // At 140 no place is later: `next` is -1, both ends are undefined and no state is sent.
    const next = places.findIndex((place) => place[0] > t);
    const [from, to] = [places[next - 1], places[next]];
    if (from && to && !(t > gap[0] && t < gap[1])) {
      const share = (t - from[0]) / (to[0] - from[0]);
      const up = from[1] + share * (to[1] - from[1]);
      const right = from[2] + share * (to[2] - from[2]);
      const x = Math.round(10 * (origin.x + up * u[0] + right * c[0]));
      const z = Math.round(10 * (origin.z + up * u[1] + right * c[1]));
      // Follows the clock of the fair track, not the boat, so in some cases the leg told is wrong
      // for where it sails.
      const leg = t < 0 ? 0 : t < 82 ? 1 : t < 130.5 ? 2 : 3;
      committee.see(1, [1000 * t, x, z, 0, 0, 0, 150, leg, 0], now);
    }
    committee.tick(now);
  }
  return said;
}

/**
 * The committee adds `sv` only when the umpire saw the finish, so a time taken from the claim
 * alone fails.
 */
const fin = (rt: number) => ({ t: 'fin', id: 1, rt, pen: 0, sv: 1 });
const notCounted = (why: string) => ({ t: 'nf', why });

test.each<[string, Sailed, object]>([
  ['a fair race', { places: [...START, ...ROUNDING, ...HOME] }, fin(130_500)],
  ['a slow connection', { places: [...START, ...ROUNDING, ...HOME], late: 2 }, fin(130_500)],
  ['a clock held back', { places: [...START, ...ROUNDING, ...HOME], late: 9 }, fin(136_400)],
  [
    'a connection lost at the mark',
    { places: [...START, ...ROUNDING, ...HOME], gap: [74, 84] },
    fin(130_500),
  ],
  [
    'a connection lost at the finish',
    { places: [...START, ...ROUNDING, ...HOME], gap: [127, 135], claim: Number.NaN },
    fin(130_570),
  ],
  ['over the line too early', { places: [[-5, 2, 0], ...ROUNDING, ...HOME], claim: 95 }, notCounted('ocs')],
  [
    'past the end of the line',
    { places: [[-5, -8, 60], [5, 5, 60], ...ROUNDING, ...HOME] },
    notCounted('start'),
  ],
  [
    'the mark on the wrong side',
    { places: [...START, [75, L - 5, -8], [80, L + 6, 0], [85, L - 5, 8], ...HOME] },
    notCounted('mark'),
  ],
  ['nowhere near the mark', { places: [...START, [80, L / 2, 0], ...HOME] }, notCounted('mark')],
  [
    'straight into the wind',
    { places: [...START, [20, L - 5, 8], [25, L + 6, 0], [30, L - 5, -8], ...HOME] },
    notCounted('mark'),
  ],
  [
    'a leap to the mark',
    { places: [...START, [70, 9, 0], [70.1, L - 5, 8], [73, L + 6, 0], [76, L - 5, -8], ...HOME] },
    notCounted('mark'),
  ],
])('%s', (_, sailed, verdict) => {
  // Precision -2 allows less than 50 ms either way, enough to tell 130_570 from 130_500.
  const rt = 'rt' in verdict && { rt: expect.closeTo(verdict.rt as number, -2) };
  expect(judge(sailed)[0]).toEqual({ ...verdict, ...rt });
});
