import { describe, expect, test } from 'vitest';
import { angDiff } from '#base/geo';
import { ghostFrom, makeRecorder, RATE, sampleGhost } from './ghost';
import { toBase64Url, W } from './ghost/bytes';
import { decode, encode, SHARE_MAX, shareCode } from './ghost/code';
import { GhostStore, ghostKey } from './ghost/store';
import type { Ghost } from './types';

/** A boat that circles through north, five times a second. */
function sailed(samples: number, finish: number | null = samples / RATE, venue = 'trakai'): Ghost {
  // The seed is above 2^31, so it would come back negative if its four bytes were read as a signed
  // number.
  const recorder = makeRecorder({ venue, cls: 'ilca', seed: 4123456789, laps: 2 });
  for (let i = 0; i < samples; i++) {
    // Starts at 359, so the second sample is already past north at 1.3.
    const hdg = (359 + 2.3 * i) % 360;
    recorder.push(-12.4 + i / RATE, {
      x: 812.34 + 30 * Math.sin(i / 40),
      z: -96.78 - 0.7 * i,
      hdg,
      heel: 40 * Math.sin(i / 9),
      boom: i % 50 === 0 ? -120 : -35.4,
    });
  }
  return ghostFrom(recorder, finish);
}

/** A code that starts well and announces `n` samples. */
function header(n: number, rate = 5000): string {
  // The fields must stay in the order in which `decode` reads them. Class 9 does not exist, and
  // the brackets in the venue have to be dropped.
  const out = new W();
  out.u8(1);
  for (const value of [rate, 1, 9]) out.vu(value);
  out.u32(7);
  out.u8(3);
  for (const letter of '<a>') out.u8(letter.charCodeAt(0));
  for (const value of [0, 0, n, 0, 0]) out.vu(value);
  return toBase64Url(out.b);
}

describe('a ghost code', () => {
  test('brings the race back as precisely as a picture needs', () => {
    const ghost = sailed(900, 163.27);
    const back = decode(encode(ghost));
    const { venue, cls, seed, laps, rate } = ghost;
    expect(back).toMatchObject({ venue, cls, seed, laps, rate, t0: -12.4, finish: 163.3 });
    expect(back.x.length).toBe(900);
    const worst = (was: number[], is: number[]) =>
      Math.max(...was.map((value, i) => Math.abs(value - is[i]!)));
    // Positions travel in tenths, headings in half degrees and heel in whole degrees, so each may
    // be off by half a unit plus a little floating-point slack. Steps are taken between rounded
    // values, which keeps the errors from adding up along the track.
    expect(worst(ghost.x, back.x)).toBeLessThanOrEqual(0.0501);
    expect(worst(ghost.z, back.z)).toBeLessThanOrEqual(0.0501);
    const turns = ghost.h.map((hdg, i) => Math.abs(angDiff(hdg, back.h[i]!)));
    expect(Math.max(...turns)).toBeLessThanOrEqual(0.2501);
    expect(worst(ghost.heel, back.heel)).toBeLessThanOrEqual(0.501);
    // −120 is clamped to −90 before it is written, and −35.4 is rounded.
    expect([back.boom[0], back.boom[1]]).toEqual([-90, -35]);
    // Five bytes a sample, also where the heading passes north.
    expect(encode(ghost).length).toBeLessThan((900 * 5 + 60) * (4 / 3));
  });

  test('can be read without a finish or a sample, with a strange venue, and with more after its end', () => {
    // A missing finish travels as 0 and is read back as null; without a sample the start time was
    // never set and becomes 0.
    expect(decode(encode(sailed(0, null)))).toMatchObject({ finish: null, x: [], t0: 0 });
    // Forbidden letters go first and the cut to 40 comes after, which leaves `abc` and 37 of the
    // 60 letters.
    expect(decode(encode(sailed(3, 1, `a b/c${'d'.repeat(60)}`))).venue).toBe(`abc${'d'.repeat(37)}`);
    expect(decode(`${encode(sailed(3))}AAAA`).x.length).toBe(3);
  });

  const code = encode(sailed(60));
  // Each row fails at a different check. A leading C changes the first byte from 1 to 9, hence the
  // version error; 120001 is one character over the limit; 50000 samples are allowed by the
  // header, but reading stops at the first byte that is not there.
  test.each([
    ['no text', 42, 'ghost: too long'],
    ['an endless text', 'A'.repeat(120001), 'ghost: too long'],
    ['padding', `${code}=`, 'ghost: bad character'],
    ['another version', `C${code.slice(1)}`, 'ghost: version'],
    ['nothing', '', 'ghost: short'],
    ['a cut end', code.slice(0, -4), 'ghost: short'],
    ['a cut head', code.slice(0, 12), 'ghost: short'],
    ['more samples than a race has', header(50001), 'ghost: header'],
    ['no rate', header(1, 0), 'ghost: header'],
    ['samples it does not bring', header(50000), 'ghost: short'],
  ])('is refused with %s', (_, hostile, message) => {
    // An error object makes the whole message count, where a string would match a part of it.
    expect(() => decode(hostile)).toThrow(new Error(message));
  });

  test('altered anywhere, it is refused or still a ghost that can be drawn', () => {
    for (let i = 0; i < code.length; i++) {
      // These letters stand for six zero bits, six one bits and the top bit alone.
      for (const letter of 'A_g') {
        let ghost: Ghost;
        try {
          ghost = decode(code.slice(0, i) + letter + code.slice(i + 1));
        } catch (error) {
          // The length and the alphabet stay valid here, so the other two messages cannot occur.
          expect((error as Error).message).toMatch(/^ghost: (short|version|header)$/);
          continue;
        }
        const numbers = [ghost.x, ghost.z, ghost.h, ghost.heel, ghost.boom].flat();
        expect(numbers.every(Number.isFinite)).toBe(true);
      }
    }
    expect(decode(header(0))).toMatchObject({ cls: 'optimist', venue: 'a' });
  });

  test('is thinned until a link carries it', () => {
    const long = sailed(1800);
    // 1800 samples of five bytes make 12000 characters before the header is counted, just over the
    // limit.
    expect(encode(long).length).toBeGreaterThan(SHARE_MAX);
    const shared = decode(shareCode(long));
    // Every second sample is enough: the rate halves with the count, so the same race time still
    // finds the same place.
    expect([shared.rate, shared.x.length]).toEqual([2.5, 900]);
    expect(sampleGhost(shared, 100)!.z).toBeCloseTo(sampleGhost(long, 100)!.z, 0);
    // Even every eighth sample leaves 225 of them, about 1500 characters.
    expect(shareCode(long, 1000)).toBeNull();
  });
});

test('a ghost is drawn between its samples and stops at the last', () => {
  const ghost: Ghost = {
    ...sailed(0),
    t0: 0,
    x: [0, 10, 20],
    z: [0, 0, 5],
    h: [350, 10, 30],
    heel: [4, 8, 12],
    boom: [-10, -20, -30],
  };
  expect(sampleGhost(ghost, -0.1)).toBeNull();
  // 0.1 seconds at five samples a second is half way to the second sample. From 350 to 10 the
  // heading goes through north, not back through 180.
  expect(sampleGhost(ghost, 0.1)).toEqual({
    x: expect.closeTo(5),
    z: 0,
    hdg: expect.closeTo(0),
    heel: expect.closeTo(6),
    boom: expect.closeTo(-15),
    ended: false,
  });
  expect(sampleGhost(ghost, 0.4)).toEqual({ x: 20, z: 5, hdg: 30, heel: 0, boom: -30, ended: true });
});

describe('the ghost store', () => {
  function memory(text: string | null = null) {
    return {
      text,
      // Reads the variable that `setItem` changes; the `text` property beside it keeps its first
      // value.
      getItem: () => text,
      setItem: (_: string, value: string) => {
        text = value;
      },
    };
  }

  test('keeps the last race and the best', () => {
    const store = new GhostStore(memory());
    const key = ghostKey('trakai', 'ilca', -1, 0);
    expect(key).toBe('trakai|ilca|4294967295|0');
    // A slower race and one without a finish replace the last race but not the best.
    expect([80, 90, 70, null].map((finish) => store.save(key, sailed(20, finish)))).toEqual([
      true,
      false,
      true,
      false,
    ]);
    const entry = store.get(key)!;
    expect(entry).toMatchObject({ lastTime: null, bestTime: 70 });
    expect([decode(entry.last).finish, decode(entry.best).finish]).toEqual([null, 70]);
    // Too long to keep, so nothing is written, although a time of 1 would have been the best.
    expect(store.save(key, sailed(10000, 1))).toBe(false);
    expect(store.get(key)).toEqual(entry);
  });

  test('forgets the course stored first when there are too many', () => {
    const store = new GhostStore(memory());
    for (let seed = 0; seed < 30; seed++) store.save(ghostKey('v', 'ilca', seed, 1), sailed(2));
    // Saving a course again does not move its key, so course 0 is still the oldest and makes way
    // for course 30.
    store.save(ghostKey('v', 'ilca', 0, 1), sailed(2));
    store.save(ghostKey('v', 'ilca', 30, 1), sailed(2));
    const kept = Object.keys(store.all());
    expect([kept.length, kept[0], kept.at(-1)]).toEqual([30, 'v|ilca|1|1', 'v|ilca|30|1']);
  });

  test('lives with a storage that is broken', () => {
    const broken = {
      getItem: () => JSON.stringify({ k: { bestTime: 50 } }),
      setItem: () => {
        throw new Error('full');
      },
    };
    // The failed write does not change the answer, and both stores read the same best time of 50.
    expect([49, 51].map((finish) => new GhostStore(broken).save('k', sailed(2, finish)))).toEqual([
      true,
      false,
    ]);
    for (const text of ['{', 'null', '[]', '7']) expect(new GhostStore(memory(text)).all()).toEqual({});
    expect(new GhostStore(null).save('k', sailed(2))).toBe(true);
  });
});
