/*
 * Follows jolts from the service's JSON through parsing, lookup under the playhead, calibration
 * and live updates. Nearly every case builds its input with `row` and parses it with `parseJolts`,
 * so the later tests also depend on the parser. Calibration and boom resolving change jump records
 * in place, which is why cases parse their own records and some call the same function twice on
 * one record. Times are milliseconds, and heel is stored in tenths of a degree but read back in
 * degrees.
 */
import { describe, expect, test } from 'vitest';
import {
  boomSideAt,
  boomWant,
  calibrateBoat,
  heelAt,
  helmAt,
  joltHeel,
  jumpAt,
  LiveJolts,
  loadJolts,
  parseJolts,
  resolveBoom,
} from './jolts';

interface Jump {
  /** Middle of the jump; the window reaches `reach` to both sides. */
  mid: number;
  reach?: number;
  /** Stored heel before and after, tenths of a degree. */
  heel?: [number, number];
  /**
   * Anything else, such as `id`, `kind` or `turn_deg`, is copied into the jump's entry as it
   * stands.
   */
  [field: string]: unknown;
}

/** A boat's row as the service writes it; each jump lasts 600 ms and the heel changes side at its middle. */
function row(boat: string, jumps: Jump[], more = {}) {
  // Jumps and heel windows are paired by their index, so both lists come from the same array.
  // Samples lie 50 ms apart: a reach of 3000 gives 3000 / 25 + 1 = 121 of them, spanning 6000 ms.
  // The sample exactly at the middle already has the second heel.
  return {
    boat,
    jumps: jumps.map(({ mid, reach, heel, ...rest }) => ({ t0_ms: mid - 300, t1_ms: mid + 300, ...rest })),
    heel20: jumps.map(({ mid, reach = 3000, heel = [-100, 100] }) => ({
      t0_ms: mid - reach,
      h: Array.from({ length: reach / 25 + 1 }, (_, i) => heel[i * 50 < reach ? 0 : 1]),
    })),
    ...more,
  };
}

/**
 * Parses anew on each call, so a test that changes its records cannot affect another. At least one
 * jump must be whole, or boat a has no entry.
 */
const jumpsOf = (...jumps: Jump[]) => parseJolts({ boats: [row('a', jumps)] }).get('a')!;
const flip = { boom_from: 'port', boom_to: 'starboard' };

describe('reading the file', () => {
  test('entries that are not whole are left out, one by one', () => {
    // The second jump lacks its start and falls out together with the heel window at its index;
    // the third keeps its own window. Boat b has a single heel sample and ends up without an
    // entry.
    const jolts = parseJolts({
      boats: [
        null,
        {
          boat: 'a',
          jumps: [
            { t0_ms: 1000, t1_ms: 1200, kind: 'tack', ...flip },
            { t1_ms: 5 },
            { t0_ms: 0, t1_ms: 2000 },
          ],
          heel20: [
            { t0_ms: 5000, h: [123, null] },
            { t0_ms: 0, h: [1, 2] },
            { t0_ms: 0, h: [1, 2] },
          ],
        },
        { boat: 'b', jumps: [{ t0_ms: 0, t1_ms: 1 }], heel20: [{ t0_ms: 0, h: [1] }] },
      ],
    });
    expect([...jolts.keys()]).toEqual(['a']);
    // Sorted by window start, so the jump listed last comes first. The crossing reaches 450 ms to
    // each side of the middle for the 2000 ms jump, and 200 ms for the 200 ms one.
    const [long, short] = jolts.get('a')!;
    expect(long).toMatchObject({ w0: 0, c0: 550, c1: 1450, from: null, flip: false });
    expect(short).toMatchObject({
      w0: 5000,
      w1: 5050,
      mid: 1100,
      c0: 900,
      c1: 1300,
      from: -1,
      to: 1,
      flip: true,
    });
    // The missing sample repeats the one before it, 123 tenths or 12.3°.
    expect([...short!.h].map((heel) => heel.toFixed(1))).toEqual(['12.3', '12.3']);
  });

  test('a page in place of the file, an empty file and a failure are no jolts', async () => {
    const answering = (body: unknown, type = 'application/json', status = 200) =>
      loadJolts('a/b', async (url) => {
        // The id is encoded in both places, so its slash cannot split the path.
        expect(url).toBe('/v1/sessions/a%2Fb/imu-jolts/a%2Fb.json');
        return new Response(JSON.stringify(body), { status, headers: { 'content-type': type } });
      });
    const file = { boats: [row('a', [{ mid: 5000 }])] };
    expect((await answering(file))?.size).toBe(1);
    // The body is still valid JSON here, so the content type alone, in whatever case, rules the
    // answer out.
    expect(await answering(file, 'text/HTML')).toBeNull();
    expect(await answering(file, undefined, 404)).toBeNull();
    expect(await answering({ boats: [] })).toBeNull();
    expect(await loadJolts('a', () => Promise.reject(new Error('no network')))).toBeNull();
  });
});

describe('under the playhead', () => {
  test('of overlapping windows the one with the nearest middle plays, never one that ended', () => {
    // The windows are 9000–11000, 9000–15000 and 11500–17500. At 10900 the first middle is 900 ms
    // away and the second 1100; at 11001 the first window is over.
    const jumps = jumpsOf({ mid: 10_000, reach: 1000 }, { mid: 12_000 }, { mid: 14_500 });
    expect(jumpAt(jumps, 8999)).toBeNull();
    expect(jumpAt(jumps, 10_900)?.mid).toBe(10_000);
    expect(jumpAt(jumps, 11_001)?.mid).toBe(12_000);
    expect(jumpAt(jumps, 14_000)?.mid).toBe(14_500);
    expect(jumpAt(jumps, 17_501)).toBeNull();
  });

  test('the drawn heel joins the track at both edges', () => {
    const [jump] = jumpsOf({ mid: 10_000 });
    // At the edges the result is the track's heel alone. Well inside, at 12000, it is the measured
    // 10° plus the offset of 2°, and the track's 4° no longer counts.
    expect(joltHeel(jump!, jump!.w0, -4, 2)).toBe(-4);
    expect(joltHeel(jump!, jump!.w1, 4, 2)).toBe(4);
    expect(joltHeel(jump!, 12_000, 4, 2)).toBeCloseTo(12);
    // Halfway between the samples at 9950 (-10°) and 10000 (+10°), so the heel is interpolated.
    expect(heelAt(jump!, 9975)).toBeCloseTo(0);
  });

  test('the crew crosses around the middle', () => {
    const [jump] = jumpsOf({ mid: 10_000, ...flip });
    // A second before the middle the crew is still on the old side, yet `tau` has already begun to
    // rise.
    expect(helmAt(jump!, 9000)).toEqual({ hs: -1, tau: 0.25 });
    expect(helmAt(jump!, 10_000)).toEqual({ hs: 0, tau: 0 });
    expect(helmAt(jump!, 11_000)).toEqual({ hs: 1, tau: 0 });
  });

  test('on a dead run the boom keeps the side of the last flip for a while', () => {
    const jumps = jumpsOf({ mid: 100_000, ...flip });
    // While a jump plays, its middle decides the side and the angle is not needed, so null will
    // do.
    expect(boomSideAt(jumps, jumps[0]!, 99_999, 40)).toBe(-1);
    expect(boomSideAt(jumps, jumps[0]!, 100_000, null)).toBe(1);
    // With no jump playing, a flip 25 s away still decides, after it or before it, if the angle is
    // wide enough: 160 does, 149 does not. At 31 s it has lapsed.
    expect(boomSideAt(jumps, null, 125_000, -160)).toBe(1);
    expect(boomSideAt(jumps, null, 75_000, 160)).toBe(-1);
    expect(boomSideAt(jumps, null, 131_000, 160)).toBeNull();
    expect(boomSideAt(jumps, null, 125_000, 149)).toBeNull();
    // The boom is held at least 0.35 out on the wanted side; 0.6 is already further and stays.
    expect([boomWant(1, -0.1), boomWant(1, 0.6), boomWant(-1, 0)]).toEqual([0.35, 0.6, -0.35]);
  });
});

describe('calibration', () => {
  // Two jumps with two probes each make four comparisons, just enough for `calibrate` to decide.
  const mids = [10_000, 30_000];
  const jumps = mids.map((mid) => ({ mid }));
  /** Drawn 2° more to starboard than the phones measured, on the same side or the other. */
  const drawn = (side: 1 | -1) => (t: number) =>
    side * (mids.some((mid) => t >= mid && t < mid + 5000) ? 10 : -10) + 2;

  test('finds the offset, and leaves out what leans the wrong way', () => {
    const kept = calibrateBoat(jumpsOf(...jumps), drawn(1));
    expect(kept.list.map(({ off }) => Math.round(off))).toEqual([2, 2]);
    // At 7500 the phones measured -10° and the track shows 12°, and the other three probes
    // disagree likewise, so the whole source is left out.
    const dropped = calibrateBoat(jumpsOf(...jumps), drawn(-1));
    expect(dropped).toEqual({ list: [], info: { hourly: 'sign' } });
    // One jump gives two comparisons, too few for a verdict, so it is kept.
    expect(calibrateBoat(jumpsOf(jumps[0]!), drawn(-1)).list).toHaveLength(1);
  });

  test('turns a phone worn the wrong way around', () => {
    const phone = parseJolts({ src: 'phone-live', boats: [row('a', jumps)] }).get('a')!;
    const { list, info } = calibrateBoat(phone, drawn(-1));
    expect(list).toHaveLength(2);
    // Measured as -10° at 8000; the sign was turned in the record itself.
    expect(heelAt(list[0]!, 8000)).toBeCloseTo(10);
    expect(info['phone-live-flipped']).toBe(true);
    // The same records are used again on purpose: they already agree with the track, so a second
    // call must not turn them back.
    expect(calibrateBoat(phone, drawn(-1)).info).not.toHaveProperty('phone-live-flipped');
  });
});

test.each([
  [40, 60, { kind: 'tack', from: -1, to: 1, flip: true }],
  [-40, 60, { kind: 'tack', from: 1, to: -1, flip: true }],
  [40, 170, { kind: 'gybe', from: 1, to: -1, flip: true }],
  [40, 90, { kind: 'jump', flip: false }],
])("a phone's jump turning %s° at %s° off the wind", (turn_deg, cog, settled) => {
  const boats = [row('a', [{ mid: 0, kind: 'jump', turn_deg }])];
  const [jump] = parseJolts({ src: 'phone-live', boats }).get('a')!;
  // Without a wind direction nothing is settled and the jump stays open for a later call. The next
  // call settles it, and the last finds nothing left to do. At 90° off the wind it is settled too,
  // but remains a plain jump without a flip.
  expect(resolveBoom(jump, cog, null)).toBe(false);
  expect(resolveBoom(jump, cog, 0)).toBe(true);
  expect(jump).toMatchObject(settled);
  expect(resolveBoom(jump, cog, 0)).toBe(false);
});

describe('live jolts', () => {
  const live = (jumps: Jump[], more = {}, gone: string[] = []) => ({
    boats: [row('a', jumps, { gone })],
    ...more,
  });

  test('later versions replace, withdrawn events go, and only news counts as a change', () => {
    const store = new LiveJolts();
    const cover = { b: [[0, 1]] };
    expect(store.apply({ detail: 'no' }).changed).toBe(false);
    expect(store.apply(live([{ mid: 50_000, id: 'e1' }], { rev: 7, cover })).changed).toBe(true);
    // An answer with a lower revision still replaces the event of the same id, but the next query
    // keeps asking from 7, the highest seen.
    expect(store.apply(live([{ mid: 51_000, id: 'e1' }], { rev: 5 })).changed).toBe(true);
    expect(store.query()).toBe('/jolts/live?since=7');
    expect(
      store
        .merged(null)
        .get('a')
        ?.map(({ mid }) => mid),
    ).toEqual([51_000]);
    // Repeating the known cover and withdrawing an unknown event bring no news.
    expect(store.apply(live([], { cover }, ['never seen'])).changed).toBe(false);
    expect(store.apply(live([], { hourly_updated_ms: 9 }))).toEqual({ changed: true, hourly: true });
    // The hourly stamp is unchanged, so `hourly` is false, while the withdrawal still counts as a
    // change.
    expect(store.apply(live([], { hourly_updated_ms: 9 }, ['e1']))).toEqual({ changed: true, hourly: false });
    expect(store.merged(null).size).toBe(0);
  });

  test("the file's jumps win where it covers the time", () => {
    const store = new LiveJolts();
    const cover = { a: [[0, 100_000]] };
    // The cover ends at 100000. The jump at 110300 still falls to the file, the one at 116300 does
    // not. The one at 130000 gives way to the file's jump 1900 ms later, and 140000 is far enough
    // from it to stay.
    const mids = [110_300, 116_300, 130_000, 140_000];
    store.apply(
      live(
        mids.map((mid) => ({ mid, id: mid })),
        { cover },
      ),
    );
    const file = parseJolts({ boats: [row('a', [{ mid: 131_900 }])] });
    expect(
      store
        .merged(file)
        .get('a')
        ?.map(({ mid }) => mid),
    ).toEqual([116_300, 131_900, 140_000]);
    // Merging must leave the file's own list as it was, since it is merged again after later
    // updates.
    expect(file.get('a')).toHaveLength(1);
  });
});
