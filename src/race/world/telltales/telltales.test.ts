/*
 * Drives Telltales with made-up sailing inputs in fixed frames and checks the flow's word and the
 * shapes of the yarns. The inputs come from one helper that describes a reaching boat, and tests
 * override single fields of it. Yarns are springs with phases of their own, so tests let them
 * settle first and then judge averages, bounds or shares of joints. The class cases use the real
 * class data and placements, so a change to either can move these results.
 */
import { expect, test } from 'vitest';
import { CLASSES } from '#race/sim/classes';
import { idealBoom } from '#race/sim/physics';
import type { ClassId } from '#race/sim/types';
import { REACH } from './lens/plan';
import { PLACEMENT } from './placement';
import { type TellInput, Telltales } from './telltales';
import { SEGS, type Tail, tailPoints } from './yarn';

const FRAME = 1 / 60;

/** A boat that reaches with the wind from one side (+1 starboard), its boom so far from the best angle. */
function sailing(id: ClassId, side: 1 | -1, error: number): TellInput {
  const cls = CLASSES[id];
  const awa = 45;
  // The sheet stops at the class's tightest boom angle, so an error of −90 just means fully in;
  // `trimErr` below is taken from the boom after this limit.
  const boom = Math.max(cls.boom[0], idealBoom(cls, awa) + error);
  // Boom and apparent wind get opposite signs, as `Telltales` takes the sail for filled only then.
  return {
    aws: 6,
    trimErr: boom - idealBoom(cls, awa),
    irons: false,
    capsized: false,
    awa: awa * side,
    twa: 60 * side,
    boom: -boom * side,
    heel: -5 * side,
    noGo: cls.noGo,
    bestHeel: 5,
    spin: false,
  };
}

function sail(tells: Telltales, seconds: number, input: TellInput): void {
  for (let t = 0; t < seconds; t += FRAME) tells.update(FRAME, input);
}

/** How a yarn has pointed on average over two seconds: the tip's height, from −1 to 1. */
function heightOf(tells: Telltales, input: TellInput, tail: Tail): number {
  const joints = new Float32Array(2 * (SEGS + 1));
  let sum = 0;
  for (let i = 0; i < 120; i++) {
    tells.update(FRAME, input);
    // With length 1 and four segments, index 9 is the tip's height. Averaging over 120 frames
    // evens out the flutter.
    sum += tailPoints(tail, 1, joints)[2 * SEGS + 1]!;
  }
  return sum / 120;
}

const CASES = (['optimist', 'ilca', 'platu'] as const).flatMap((id) =>
  ([1, -1] as const).flatMap((side) => [
    { id, side, error: 0, word: 'good' },
    { id, side, error: 14, word: 'luff' },
    { id, side, error: -15, word: 'stall' },
  ]),
);

test.each(CASES)('$id, wind from $side, boom off by $error°: $word', ({ id, side, error, word }) => {
  const tells = new Telltales(235, PLACEMENT[id]);
  const input = sailing(id, side, error);
  sail(tells, 2, input);
  expect(tells.flow.word).toBe(word);
  const { s, p } = tells.pairs[1]!;
  const windward = heightOf(tells, input, side > 0 ? s : p);
  const leeward = heightOf(tells, input, side > 0 ? p : s);
  // Only the yarn in the windward role is given any lift, so the leeward one is expected to stay
  // near level in a luff.
  if (word === 'luff') expect(windward).toBeGreaterThan(0.4);
  else expect(Math.abs(windward)).toBeLessThan(0.35);
  if (word === 'stall') expect(leeward).toBeLessThan(-0.35);
  else expect(Math.abs(leeward)).toBeLessThan(0.35);
});

test('a sheet pulled right in is over-trimmed in every class, never a tack', () => {
  for (const { id, noGo } of Object.values(CLASSES)) {
    const tells = new Telltales(1, PLACEMENT[id]);
    // At 8° outside the no-go angle the sail still counts as flogging unless it is filled, so this
    // rests on the tightest boom standing more than 2° out.
    sail(tells, 2, { ...sailing(id, 1, -90), twa: noGo + 8 });
    expect(tells.flow.word, id).toBe('stall');
  }
});

test('through a tack the yarns go wild, and then change roles', () => {
  const tells = new Telltales(1, PLACEMENT.optimist);
  const [pair] = tells.pairs;
  sail(tells, 1, sailing('optimist', 1, 0));
  expect(pair!.w).toBe(pair!.s);
  // A boom at −1° is too near the middle to change the windward side, so the starboard yarn keeps
  // its role.
  sail(tells, 0.3, { ...sailing('optimist', 1, 0), twa: 5, awa: 4, boom: -1 });
  expect([tells.flow.word, pair!.w]).toEqual(['tack', pair!.s]);
  // The 1.2 s hold has about 0.2 s left after this second, while the 0.3 s change of roles is
  // done.
  sail(tells, 1, sailing('optimist', -1, 0));
  expect([tells.flow.word, pair!.w]).toEqual(['tack', pair!.p]);
  // The remaining 0.2 s of hold and 0.15 s of calming fit into this half second.
  sail(tells, 0.5, sailing('optimist', -1, 0));
  expect(tells.flow.word).toBe('good');
});

test('hanging yarns point to the ground, off a heeled cloth only on its lower face', () => {
  const tells = new Telltales(1, PLACEMENT.ilca);
  sail(tells, 3, { ...sailing('ilca', 1, 0), aws: 0, boom: 0, heel: 40 });
  const side = new Float32Array(SEGS + 1);
  const { s, p } = tells.pairs[0]!;
  expect(tailPoints(s, 1, new Float32Array(10), side)[9]).toBeLessThan(-0.6);
  expect(side[SEGS]).toBeGreaterThan(0.4);
  // The port yarn's lean would go into the cloth and is set to zero, so its offset is exactly 0.
  tailPoints(p, 1, new Float32Array(10), side);
  expect(side[SEGS]).toBe(0);
});

test('the same seed and frames give the same yarns; a pause moves none and a long frame no burst', () => {
  const make = (seed: number) => {
    const tells = new Telltales(seed, PLACEMENT.platu);
    sail(tells, 1, sailing('platu', 1, 0));
    return tells;
  };
  const [one, same, other] = [make(5), make(5), make(6)];
  const angles = ({ pairs }: Telltales) => [...pairs[0]!.s.rel];
  expect(angles(one)).toEqual(angles(same));
  expect(angles(one)).not.toEqual(angles(other));
  one.update(0, sailing('platu', 1, 12));
  expect(angles(one)).toEqual(angles(same));
  // A yarn takes at most 0.05 s from one update, which equals three frames of 1/60 s. The match is
  // only close, because the long frame works out its goals once and the three frames do so each
  // time.
  one.update(30, sailing('platu', 1, 0));
  for (let i = 0; i < 3; i++) same.update(FRAME, sailing('platu', 1, 0));
  angles(one).forEach((angle, i) => {
    expect(angle).toBeCloseTo(angles(same)[i]!, 1);
  });
});

test('gusts do not make yarns jump, late in a race either', () => {
  const tells = new Telltales(1, PLACEMENT.ilca);
  const input = sailing('ilca', 1, 0);
  // The flicker's phase must be summed step by step. Were it pace times elapsed time, 0.5 m/s more
  // wind after 400 s would shift it by some 90 turns at once.
  sail(tells, 400, input);
  const { s } = tells.pairs[0]!;
  let most = 0;
  for (let i = 0; i < 300; i++) {
    const before = s.abs[0]!;
    tells.update(FRAME, { ...input, aws: 6 + 0.5 * Math.sin(i / 20) });
    most = Math.max(most, Math.abs(s.abs[0]! - before));
  }
  expect(most).toBeLessThan(0.05);
});

test('the lens has room for what the yarns do', () => {
  const joints = new Float32Array(2 * (SEGS + 1));
  for (const { id } of Object.values(CLASSES)) {
    const tells = new Telltales(3, PLACEMENT[id]);
    let inside = 0;
    let all = 0;
    for (const error of [-15, -8, 0, 6, 12, 20]) {
      const input = sailing(id, 1, error);
      sail(tells, 1, input);
      for (let i = 0; i < 60; i++) {
        tells.update(FRAME, input);
        for (const tail of tells.pairs.flatMap(({ s, p }) => [s, p])) {
          tailPoints(tail, 1, joints);
          // Joint 0 is left out, as it sits at the origin and would only raise the share.
          for (let k = 1; k <= SEGS; k++) {
            const [aft, up] = [joints[2 * k]!, joints[2 * k + 1]!];
            all++;
            if (aft > REACH.x0 && aft < REACH.x1 && up > REACH.y0 && up < REACH.y1) inside++;
          }
        }
      }
    }
    expect(inside / all, id).toBeGreaterThan(0.8);
  }
});
