/*
 * Checks how a single boat sails, under winds that the tests make up themselves. The sailing tests
 * build a state with `makeBoat`, give it to `sail` together with a function that tells the
 * controls for each step, and then read the same state object, which the steps change in place.
 * `sail` also moves the clock of the environment on, so calls in a row with the same boat and
 * environment continue one voyage. The last group throws seeded random and non-finite controls at
 * each class and demands finite, bounded numbers.
 */
import { describe, expect, test } from 'vitest';
import { angDiff } from '#base/geo';
import { mulberry32 } from '#base/rng';
import { bestVmg, KN, polarSpeed } from './boat/polar';
import { pushOff } from './boat/pushoff';
import { trimOf } from './boat/sail';
import { shadowOf } from './boat/shadow';
import { CLASS_IDS, CLASSES, classOf, withRig } from './classes';
import { makeBoat, step } from './physics';
import type { BoatClass, BoatState, RaceEnv, StepEvent, StepInput } from './types';

const DT = 1 / 60;
/**
 * Spread into a fresh object with whatever a test is about, usually a rudder. The helpers do the
 * rest, so a result does not hang on hand-made trim or hiking.
 */
const EASY: StepInput = {
  autoTrim: true,
  autoHike: true,
  autoBail: true,
  autoBoard: true,
  autoRight: true,
  rollAuto: true,
};

const { optimist, ilca, platu } = CLASSES;

/** A steady northerly over open water. */
function northerly(tws: number, more: Partial<RaceEnv> = {}): RaceEnv {
  // `more` comes last and may replace the wind or the clock too. Each call makes a new environment
  // whose clock starts at 0 and is moved on by `sail`.
  return { wind: () => ({ twd: 0, tws, gust: 0 }), t: 0, ...more };
}

/** A helm that holds a heading. */
function steer(st: BoatState, hdg: number): number {
  // An error of 15° asks for a rudder of 1. The second term takes some of it back while the boat
  // turns, half a rudder at a yaw rate of 30, so that she does not swing far past the heading.
  return angDiff(st.hdg, hdg) / 15 - st.yawRate / 60;
}

/** Sails on and tells what the steps reported. */
function sail(
  st: BoatState,
  cls: BoatClass,
  env: RaceEnv,
  seconds: number,
  controls: (st: BoatState) => StepInput,
): StepEvent[] {
  const events: StepEvent[] = [];
  // Counts whole steps instead of adding up time, so rounding cannot add or lose one: 6.1 s are
  // 366 steps. The controls are asked before each step and see the state that the step before
  // left.
  for (let i = Math.round(seconds / DT); i > 0; i--) {
    step(st, controls(st), cls, env, DT);
    env.t += DT;
    // A step clears the event of the one before, so it has to be picked up here each time.
    if (st.event) events.push(st.event);
  }
  return events;
}

test('the polar gives the known best angles', () => {
  // A negative angle and one past 180° must both be understood, so callers need not fold them
  // first.
  expect(polarSpeed(optimist, -45, 8 * KN)).toBeCloseTo(2.8 * KN, 6);
  expect(polarSpeed(optimist, 200, 40)).toBeCloseTo(3.6 * KN, 6);
  const { up, down } = bestVmg(ilca, 14 * KN);
  expect([up.twa, down.twa]).toEqual([45, 156.5]);
  expect(down.vmg).toBeCloseTo(3.33, 2);
  // Without wind the angles are still there to steer by, and the speeds are plain zeros.
  expect(bestVmg(optimist, 0)).toEqual({ up: { twa: 45, v: 0, vmg: 0 }, down: { twa: 150, v: 0, vmg: 0 } });
});

test('a smaller rig is slower in light air only, and leaves the class as it was', () => {
  const small = withRig(ilca, 'ilca4');
  // `rigK` is a factor that depends on the wind: 0.88 at 1 m/s, and exactly 1 at 10 m/s.
  expect(small.rigK!(1)).toBeCloseTo(0.88, 6);
  expect(small.rigK!(10)).toBe(1);
  // The full rig is read again after `withRig`, because the class object is shared and a change in
  // it would reach the other tests.
  expect([small.rig.area, small.crew.mass, ilca.rig.area, ilca.rigK]).toEqual([4.7, 55, 7.06, undefined]);
  // Plain objects inherit a `constructor`, so a lookup that did not ask for own keys would return
  // a function here instead of the default class.
  expect(classOf('constructor')).toBe(optimist);
});

test.each([
  ['ideal', 0, 1, 1, 'good'],
  ['too loose', 9, 0.7, 0.48, 'luff'],
  ['too tight', -25, 0.67, 1.13, 'tight'],
])('a sail trimmed %s', (_, off, eff, fill, word) => {
  const [fullyIn, fullyOut] = optimist.boom;
  // `trimOf` wants a share of the boom's travel, 0 fully in and 1 fully out, so the angle is
  // converted first. With the wind at 90° the best boom angle is 72°; the tight row is 25° further
  // in, at 47°.
  const reading = trimOf(optimist, (72 + off - fullyIn) / (fullyOut - fullyIn), 90);
  expect(reading.eff).toBeCloseTo(eff, 2);
  expect(reading.fill).toBeCloseTo(fill, 2);
  expect(reading.word).toBe(word);
});

test.each([
  ['optimist', 3.5, 50],
  ['optimist', 4.5, 130],
  ['ilca', 4.5, 48],
  ['ilca', 6, 100],
  ['platu', 5, 42],
] as const)('the %s in %s m/s at %s° settles near its polar speed', (id, tws, twa) => {
  const cls = CLASSES[id];
  // The wind is from 0°, so a heading of 360 − twa has it on the starboard side: 50° off the wind
  // is a heading of 310°.
  const st = makeBoat(0, 0, 360 - twa, 0.5);
  sail(st, cls, northerly(tws), 60, () => ({ ...EASY, rudder: steer(st, 360 - twa) }));
  expect(st.capsized).toBe(0);
  const share = st.v / polarSpeed(cls, twa, tws);
  expect(share).toBeGreaterThan(0.9);
  expect(share).toBeLessThan(1.05);
});

test('a tack costs speed, changes the sides and is sailed back up', () => {
  const st = makeBoat(0, 0, 315, 1.2);
  const env = northerly(4.5);
  sail(st, ilca, env, 40, () => ({ ...EASY, rollAuto: false, rudder: steer(st, 315) }));
  const before = st.v;
  let least = before;
  const events = sail(st, ilca, env, 30, () => {
    // Noted before each step, because the loss is made good again by the end and the final speed
    // would not show it.
    least = Math.min(least, st.v);
    return { ...EASY, rollAuto: false, rudder: steer(st, 45) };
  });
  // The whole list is compared, so a second tack or any other event on the way fails as well.
  expect(events).toEqual(['tack']);
  expect(st.tacks).toBe(1);
  expect(least).toBeLessThan(0.8 * before);
  expect(least).toBeGreaterThan(0.2 * before);
  expect(st.v).toBeGreaterThan(0.95 * before);
  // On the new tack the wind is on the port side: boom out to starboard (1), crew up to port (−1).
  expect([st.boomSide, Math.sign(st.crewSide)]).toEqual([1, -1]);
});

test('a well timed flatten pays for the roll tack', () => {
  const speedAfterTack = (rolls: boolean): number => {
    const st = makeBoat(0, 0, 315, 1.2);
    const env = northerly(3.2);
    sail(st, optimist, env, 30, () => ({ ...EASY, rudder: steer(st, 315) }));
    sail(st, optimist, env, 4, () => {
      // Without a roll, `st.roll?.fill` is undefined and passes the first test, so the second one
      // is needed. A fill at 1.2 gives the flatten from a `roll.t` of 1.33 on.
      const filled = st.roll?.fill !== null && st.roll !== null && st.roll.t - st.roll.fill >= 0.13;
      return { ...EASY, rollAuto: rolls, flatten: rolls && filled, rudder: steer(st, 45) };
    });
    if (rolls) expect(st.rollQ).toBeGreaterThan(0.95);
    return st.v;
  };
  expect(speedAfterTack(true)).toBeGreaterThan(speedAfterTack(false) + 0.2);
});

test('a boat stopped head to wind is in irons and gets out by a held helm', () => {
  // Two degrees off the wind and without speed, so nothing but the wind moves her.
  const st = makeBoat(0, 0, 2);
  const env = northerly(5);
  sail(st, optimist, env, 1, () => EASY);
  expect(st.irons).toBe(true);
  expect(st.v).toBeLessThan(0);
  sail(st, optimist, env, 20, () => ({ ...EASY, rudder: steer(st, 60) }));
  expect(st.irons).toBe(false);
  expect(st.v).toBeGreaterThan(1);
});

test('a neglected dinghy capsizes, floods, and comes up by the strokes and the lean', () => {
  const st = makeBoat(0, 0, 270, 1.5);
  const env = northerly(11);
  // No helper is on: the sheet stays at 0 and the crew leans the wrong way in a beam wind of 11
  // m/s.
  let events = sail(st, optimist, env, 20, () => ({ sheet: 0, hike: -1, rudder: steer(st, 270) }));
  expect(events).toContain('capsize');
  expect(st.water).toBe(1);
  expect(Math.abs(st.heel)).toBeGreaterThan(80);

  // The 20 s above may have taken the recovery further, so it is put back to its beginning before
  // the strokes are counted.
  st.rec = 0;
  st.recPhase = 'swim';
  // One tap in each of three steps brings the swimmer to the board.
  for (let i = 0; i < 3; i++) step(st, { rightTap: true }, optimist, env, DT);
  expect(st.recPhase).toBe('board');
  events = sail(st, optimist, env, 1.8, () => ({ right: true, hike: 1, sheet: 1 }));
  expect(events).toContain('righted');
  // She comes up still full of water; only the sailing below, with the helpers on, empties her.
  expect(st.water).toBeGreaterThanOrEqual(0.8);
  expect(st.hikeLock).toBe(true);
  sail(st, optimist, northerly(4), 20, () => ({ ...EASY, rudder: steer(st, 250) }));
  expect(st.capsized).toBe(0);
  expect(st.water).toBeLessThan(0.1);
});

test("a capsized boat's bow is blown off the wind, whatever the helm does", () => {
  const st = { ...makeBoat(0, 0, 20), capsized: 1 };
  sail(st, ilca, northerly(5), 5, () => ({ rudder: -1 }));
  expect(st.hdg).toBeGreaterThan(30);
  expect(st.hdg).toBeLessThan(ilca.noGo + 14);
});

test('the crew tires of a full hike and rests sitting in', () => {
  const st = makeBoat(0, 0, 315, 2);
  const env = northerly(6);
  sail(st, ilca, env, 44, () => ({ autoTrim: true, hike: 1, rudder: steer(st, 315) }));
  // The helm asks for a full hike throughout. It is still given after 44 s, and no longer after
  // another 60.
  expect(st.hike).toBe(1);
  sail(st, ilca, env, 60, () => ({ autoTrim: true, hike: 1, rudder: steer(st, 315) }));
  expect(st.hike).toBeLessThan(0.65);
  sail(st, ilca, env, 22, () => ({ sheet: 1 }));
  expect(st.stamina).toBe(1);
});

describe('spinnaker', () => {
  test('hoists, speeds a run and collapses in a gybe', () => {
    const st = makeBoat(0, 0, 210, 2);
    // `makeBoat` puts the boom to starboard, but at heading 210° the wind is on the starboard side
    // and the boom belongs to port.
    st.boomSide = -1;
    const env = northerly(5);
    const run = (hdg: number) => () => ({ ...EASY, spin: true, rudder: steer(st, hdg) });
    expect(sail(st, platu, env, 6.1, run(210))).toEqual(['spinUp']);
    sail(st, platu, env, 50, run(210));
    expect(st.v).toBeGreaterThan(1.15 * polarSpeed(platu, 150, 5));
    let collapsed = false;
    const events = sail(st, platu, env, 20, () => {
      // Latched, since `spinGybe` may be back at 0 when the gybe is over.
      collapsed ||= st.spinGybe > 0;
      return run(150)();
    });
    expect(events).toEqual(['gybe']);
    expect(collapsed).toBe(true);
  });

  test('broaches the boat that reaches with it in a breeze', () => {
    const st = makeBoat(0, 0, 270, 3);
    // Set as hoisted already, so the breeze meets a full spinnaker at once.
    st.spinUp = 1;
    const events = sail(st, platu, northerly(12), 8, () => ({
      spin: true,
      sheet: 0.3,
      rudder: steer(st, 270),
    }));
    expect(events).toContain('broach');
  });
});

test('a boat lies on a lee shore, and pushing off frees it on a heading that sails', () => {
  const st = makeBoat(0, 0, 230, 1.5);
  // z grows southward, so the shore at z = 5 lies to leeward of a northerly.
  const env = northerly(4, { isWater: (_x, z) => z < 5 });
  const events = sail(st, optimist, env, 20, () => ({ ...EASY, rudder: steer(st, 230) }));
  expect(events).toContain('aground');
  expect(st.z).toBeLessThan(5);
  expect(st.grounded).toBeGreaterThan(3);
  const place = { x: st.x, z: st.z };
  // With no water to go to, pushing off refuses and must leave the boat where she lies.
  expect(pushOff(st, optimist, { ...env, isWater: () => false })).toBe(false);
  expect(st).toMatchObject(place);
  expect(pushOff(st, optimist, env)).toBe(true);
  expect(st.z).toBeLessThan(2);
  expect(Math.abs(angDiff(st.hdg, 0))).toBeGreaterThan(optimist.noGo);
});

test('dirty air lies to leeward only and ends seven lengths away', () => {
  // No step has run, so the apparent wind is filled in by hand.
  const leader = { ...makeBoat(0, 0, 0), awa: 0, aws: 5 };
  expect(shadowOf(leader, 4, 0, 6)).toBeGreaterThan(0.15);
  // At the leader herself, to windward, and just beyond 7 × 4 = 28 m.
  for (const z of [0, -6, 28.1]) expect(shadowOf(leader, 4, 0, z)).toBe(0);
  expect(shadowOf({ ...leader, capsized: 1 }, 4, 0, 6)).toBe(0);
});

describe('whatever the controls do', () => {
  // Besides the non-finite values, 1e308 overflows as soon as it is multiplied by 2, and so does a
  // division by 1e-320.
  const HOSTILE = [
    Number.NaN,
    Number.POSITIVE_INFINITY,
    Number.NEGATIVE_INFINITY,
    1e308,
    -1e308,
    0,
    -0,
    1e-320,
  ];
  const numbers = [
    ...['rudder', 'sheet', 'hike', 'depower', 'shadow', 'shadowShift', 'sheetBias', 'hikeBias', 'speedK'],
  ] as const;
  const switches = [
    ...['spin', 'autoTrim', 'autoHike', 'autoBail', 'autoBoard', 'autoRight', 'board', 'bail', 'bailTap'],
    ...['right', 'rightTap', 'pump', 'flatten', 'rollAuto', 'back', 'reef'],
  ];

  test.each(CLASS_IDS)('the %s keeps finite, bounded numbers', (id) => {
    const cls = CLASSES[id];
    // A fixed seed, so a failure comes back at the same step.
    const random = mulberry32(42);
    const pick = <T>(values: readonly T[]): T => values[Math.floor(random() * values.length)]!;
    const wind = { twd: 0, tws: 5, gust: 0 };
    const env: RaceEnv = { wind: () => wind, t: 0, waves: 1, isWater: (x) => x < 400 };
    let st = makeBoat(0, 0, 0);
    let input: StepInput = {};
    for (let i = 0; i < 40_000; i++) {
      // A new boat every 8,000 steps, about 133 s, so that one capsize or grounding does not fill
      // the whole run.
      if (i % 8_000 === 0) st = makeBoat(0, 0, 360 * random());
      if (random() < 0.1) {
        const controls: Record<string, number | boolean | undefined> = {};
        for (const name of numbers) {
          const value = random() < 0.3 ? pick(HOSTILE) : random() * 4 - 2;
          // Three in ten controls are left undefined; of the rest three in ten are hostile, the
          // others lie between −2 and 2.
          controls[name] = random() < 0.3 ? undefined : value;
        }
        for (const name of switches) controls[name] = random() < 0.4;
        input = controls;
        // `env.wind` returns this same object at each call, so changing it changes the wind.
        wind.twd = random() * 360;
        wind.tws = random() < 0.05 ? pick(HOSTILE) : random() * 25;
      }
      step(st, input, cls, env, DT);
      env.t += DT;
      const broken = Object.entries(st).filter(([, v]) => typeof v === 'number' && !Number.isFinite(v));
      if (broken.length) expect.fail(`step ${i}: ${JSON.stringify(broken)} from ${JSON.stringify(input)}`);
      // A heading of 360 fails too: it has to be written as 0.
      if (Math.abs(st.v) > 25 || Math.abs(st.heel) > 95 || st.hdg < 0 || st.hdg >= 360) {
        expect.fail(`step ${i}: v ${st.v}, heel ${st.heel}, heading ${st.hdg}`);
      }
    }
  });
});
