/*
 * Checks the broadcast's race measures on small made-up inputs, with times in ms and speeds in m/s
 * unless a name ends in kn. Most blocks call pure functions and compare the whole result.
 * PlaceHistory, BannerQueue, the set of seen news and a layout handed back in carry state from
 * call to call, so the order of calls in those tests matters. Expected numbers follow from
 * thresholds kept in the modules under test, and changing one there means working out the affected
 * rows again.
 */
import { describe, expect, test } from 'vitest';
import type { BoardRow, RaceBoard } from '../board';
import { type Banner, BannerQueue, bannerEvents } from './banners';
import { PlaceHistory } from './places';
import { fastest, kn, lossText } from './speeds';
import { startRows } from './startrows';
import { bestTacks, isFairTack, tackLoss, tackScore, turnsIn, usualSpeed } from './tacks';
import { layoutTags, type ScreenRect, type TagItem } from './taglayout';

const SECOND = 1000;

describe('places won', () => {
  test('show for half a minute', () => {
    const places = new PlaceHistory();
    const deltas: number[] = [];
    // The rank goes from 3 to 2 at 10 s. At 39 s the window starts at 9 s, so rank 3 still counts
    // as the one before and the gain is 1. At 40 s the change lies exactly on the window's edge,
    // the older entry is dropped and the gain is 0.
    for (const s of [0, 10, 39, 40]) {
      places.note(new Map([['a', s < 10 ? 3 : 2]]), s * SECOND);
      deltas.push(places.delta('a', s * SECOND));
    }
    expect(deltas).toEqual([0, 1, 1, 0]);
    expect(places.delta('unknown', 0)).toBe(0);
  });

  // Going back exactly 2 s, to 8 s, is tolerated and keeps the history. Going back 3 s, or forward
  // 61 s where 60 s is the limit, clears it, and a single remembered rank gives 0.
  test.each([
    { to: 8, won: 1 },
    { to: 7, won: 0 },
    { to: 71, won: 0 },
  ])('are $won after the clock went from 10 s to $to s', ({ to, won }) => {
    const places = new PlaceHistory();
    places.note({ a: 3 }, 9 * SECOND);
    places.note({ a: 2 }, 10 * SECOND);
    places.note({ a: 2 }, to * SECOND);
    expect(places.delta('a', to * SECOND)).toBe(won);
  });
});

describe('news from a board', () => {
  const racing = (id: string, more: Partial<BoardRow> = {}): BoardRow => {
    return { boat_id: id, name: id.toUpperCase(), status: 'racing', ...more };
  };

  test('comes once, and only while it is new', () => {
    const t = 1_000_000;
    // Without a lap the spread adds nothing, so the split has no lap key at all.
    const rounded = (id: string, s: number, lap?: number) =>
      racing(id, { splits: [{ mark: 'm1', t_ms: t + s * SECOND, ...(lap && { lap }) }] });
    const board: RaceBoard = {
      t_ms: t,
      boats: [
        rounded('d', -10),
        rounded('a', -90, 1),
        rounded('x', -99, 2),
        rounded('c', -50),
        rounded('b', -70),
      ],
      events: [
        { kind: 'round_first', t_ms: t - 90 * SECOND, mark: 'm1', mark_name: 'Top', name: 'A' },
        { kind: 'round_first', t_ms: t - 80 * SECOND, mark: 'm2', name: 'A' },
        { kind: 'finish', t_ms: t - 25 * SECOND, name: 'Late', place: 1 },
        { kind: 'ocs', t_ms: t, boats: ['a', 'stranger'] },
        { kind: 'unheard_of', t_ms: t },
      ],
    };
    const seen = new Set<string>();
    // The m1 banner names a, b and c by time of rounding (−90, −70, −50 s), not in board order; d
    // comes fourth and x is on lap 2, and neither is named. A mark without a name shows its id, as
    // does a boat that isn't on the board.
    expect(bannerEvents(null, board, seen)).toEqual([
      { kind: 'round', mark: 'Top', names: ['A', 'B', 'C'], t: t - 90 * SECOND },
      { kind: 'round', mark: 'm2', names: ['A'], t: t - 80 * SECOND },
      { kind: 'ocs', names: ['A', 'stranger'], t },
    ]);
    // With the clock 25 s back the finish would be 0 s old, yet nothing may come. The same set
    // goes into both calls, so it must not be renewed between them.
    const soughtBack = { ...board, t_ms: t - 25 * SECOND };
    expect(bannerEvents(board, soughtBack, seen)).toEqual([]);
  });

  const before: RaceBoard = { phase: 'racing', t_ms: 0, boats: [racing('a'), racing('b')] };
  const after: RaceBoard = { phase: 'racing', t_ms: 30 * SECOND, boats: [racing('b'), racing('a')] };
  // The change of leader counts at 30 s between the boards and no longer at 31 s.
  test.each<{ what: string; next: RaceBoard; news: Banner[] }>([
    { what: 'a new leader', next: after, news: [{ kind: 'lead', name: 'B', from: 'A', t: 30 * SECOND }] },
    { what: 'the same leader', next: { ...before, t_ms: SECOND }, news: [] },
    { what: 'a board 31 s later', next: { ...after, t_ms: 31 * SECOND }, news: [] },
    {
      what: 'a first boat that has finished',
      next: { ...after, boats: [racing('b', { status: 'finished' })] },
      news: [],
    },
    { what: 'a start', next: { ...after, phase: 'start' }, news: [] },
  ])('tells of $what: $news.length', ({ next, news }) => {
    // A fresh set for each row keeps one row's news from silencing the next.
    expect(bannerEvents(before, next, new Set())).toEqual(news);
  });
});

test('banners show one after another, and the newest four wait', () => {
  const queue = new BannerQueue();
  for (const name of '123456') queue.push({ kind: 'best_start', name, t: 0 });
  // Six are pushed before the first tick, so 1 and 2 are dropped. Each of the rest stands for 5 s:
  // 3 is still up at 4999 and gives way at 5000, and 6, up since 15,000, is gone at 20,000.
  const shown = [0, 4999, 5000, 10_000, 15_000, 19_999, 20_000].map((now) => {
    const banner = queue.tick(now);
    return banner?.kind === 'best_start' ? banner.name : null;
  });
  expect(shown).toEqual(['3', '3', '4', '5', '6', '6', null]);
  // A banner's own hold replaces the usual 5 s: shown at 30,000, it is gone at 30,100.
  queue.push({ kind: 'fastest', name: 'a', sog: 5, hold: 100 });
  expect([queue.tick(30_000)?.kind, queue.tick(30_100)]).toEqual(['fastest', null]);
});

describe('a tag', () => {
  const tag: TagItem = { id: 'a', x: 500, y: 300, w: 100, h: 20, prio: 1 };
  const above: ScreenRect = [495, 275, 505, 290];
  const higher: ScreenRect = [495, 255, 505, 260];
  const left: ScreenRect = [390, 280, 400, 290];
  const right: ScreenRect = [600, 280, 610, 290];
  const everywhere: ScreenRect = [0, 0, 1000, 600];
  const placed = (items: TagItem[], blocked: ScreenRect[]) => layoutTags(items, blocked, 1000, 600);

  // Rectangles are left, top, right, bottom. The rows block one spot after another and so fix the
  // order of trial: above, higher above, left, right, below. In the second row the blocked area
  // ends at y 272, where the tag begins; touching is no overlap.
  test.each([
    { blocked: [], at: { x: 450, y: 272, mode: 'tag' } },
    { blocked: [[450, 200, 550, 272] as const], at: { x: 450, y: 272, mode: 'tag' } },
    { blocked: [above], at: { x: 450, y: 254, mode: 'tag' } },
    { blocked: [above, higher], at: { x: 388, y: 270, mode: 'tag' } },
    { blocked: [above, higher, left], at: { x: 512, y: 270, mode: 'tag' } },
    { blocked: [above, higher, left, right], at: { x: 450, y: 316, mode: 'tag' } },
    { blocked: [everywhere], at: { x: 483, y: 262, mode: 'hidden' } },
  ])('keeps clear of $blocked', ({ blocked, at }) => {
    expect(placed([tag], blocked).get('a')).toEqual(at);
  });

  test('goes before those of less weight, and a far boat gets a dot where one fits', () => {
    const far = { ...tag, id: 'far', far: true };
    // Lower prio is placed first, and equal ones keep their input order, so alone precedes a. Then
    // late finds the spots above and beside taken by a and goes below.
    const places = placed(
      [{ ...tag, id: 'late', prio: 2 }, { ...far, prio: 3 }, { ...far, id: 'alone', x: 50 }, tag],
      [],
    );
    expect([...places].map(([id, { mode, y }]) => [id, mode, y])).toEqual([
      ['alone', 'dot', 262],
      ['a', 'tag', 272],
      ['late', 'tag', 316],
      ['far', 'hidden', 262],
    ]);
  });

  test('never leaves the screen', () => {
    // Above would be y −18 and beside −20, both off the screen, so the tag goes below at 10 + 16.
    expect(placed([{ ...tag, y: 10 }], []).get('a')).toEqual({ x: 450, y: 26, mode: 'tag' });
  });

  test('stands on no boat; where there is no room, its dot may', () => {
    const beside = { ...tag, id: 'beside', x: 520, y: 290, box: [505, 290, 535, 330] as const };
    // The other boat's box starts at y 290 and the first spot reaches from 272 to 292, so the tag
    // moves up to 254. The box counts although its boat has the later prio.
    expect(
      placed(
        [
          { ...tag, box: [485, 300, 515, 340] },
          { ...beside, prio: 2 },
        ],
        [],
      ).get('a'),
    ).toEqual({
      ...{ x: 450, y: 254, mode: 'tag' },
    });
    const wide = { ...beside, box: [300, 200, 700, 400] as const, far: true, prio: 2 };
    expect(placed([tag, wide], []).get('a')!.mode).toBe('dot');
  });

  test('is written into the last layout when that is handed in', () => {
    const layout = placed([tag], []);
    const place = layout.get('a');
    layoutTags([{ ...tag, x: 600 }], [], 1000, 600, 34, layout);
    // Identity matters here: the place object itself is updated, so a holder of it sees the new x.
    expect(layout.get('a')).toBe(place);
    expect(place).toEqual({ x: 550, y: 272, mode: 'tag' });
  });
});

test('at the start those over the line come first, with the time that the others need to it', () => {
  const ladder = {
    gun_ms: 0,
    rows: [
      { boat_id: 'far', name: 'Far', dist_m: 40, sog_kn: 99 },
      { boat_id: 'drifting', name: 'Drifting', dist_m: 3 },
      { boat_id: 'over5', name: 'Over 5', dist_m: -5, over: true },
      { boat_id: 'board', name: 'Board', dist_m: 10, sog_kn: 1.9438 },
      { boat_id: 'over20', name: 'Over 20', dist_m: -20, over: true },
    ],
  };
  // These speeds go before the board's: far takes 40 / 2 = 20 s despite its 99 kn. Board isn't
  // listed, so its 1.9438 kn become 1 m/s and 10 s. At 0.2 m/s drifting is under the 0.3 limit and
  // gets no time.
  const speeds: Record<string, number> = { far: 2, drifting: 0.2, over5: 3 };
  const rows = startRows(ladder, (id) => speeds[id]);
  expect(rows.map(({ id, ttl }) => [id, ttl])).toEqual([
    ['over20', null],
    ['over5', null],
    ['drifting', null],
    ['board', 10],
    ['far', 20],
  ]);
  expect(startRows(null)).toEqual([]);
});

describe('tacks', () => {
  const headings = [0, 0, 0, 5, 30, 70, 100, 95, 95, 95, 95];
  const speeds = [3, 3, 3, 3, 3, 2.8, 2.0, 1.6, 1.9, 2.3, 2.6];
  const series = headings.map((hdg, s) => ({ t: s * SECOND, hdg, sog: speeds[s]! }));

  test('are found in the headings, also across north, with the speed that they left', () => {
    const turns = turnsIn(series);
    // The heading has turned 60° or more first at 5 s (70°). From there the start goes back to the
    // last sample within 10° of the first, 5° at 3 s, and the end moves on to 100° at 6 s, as the
    // next step is only 5°.
    expect(turns).toEqual([{ t0: 3000, t1: 6000, turn: 95 }]);
    expect(turnsIn(series.map(({ t, hdg }) => ({ t, hdg: (hdg + 310) % 360 })))).toEqual(turns);
    const score = tackScore(series, turns[0]!);
    expect(score).toMatchObject({ before: 3, min: 1.6 });
    expect(score?.kept).toBeCloseTo(0.533, 3);
    // Without the first three samples no speed is left before the turn, and the mean of nothing is
    // NaN, which fails the check for being under way.
    expect(tackScore(series.slice(3), turns[0]!)).toBeNull();
  });

  test('there and back are two, a slow bend is none', () => {
    const back = [0, 0, 45, 90, 90, 90, 45, 0, 0].map((hdg, s) => ({ t: s * SECOND, hdg }));
    expect(turnsIn(back).map(({ t0, t1 }) => [t0, t1])).toEqual([
      [1000, 3000],
      [5000, 7000],
    ]);
    // At 4° a second the boat turns only 48° in the 12 s allowed, short of 60°.
    expect(turnsIn(Array.from({ length: 60 }, (_, s) => ({ t: s * SECOND, hdg: s * 4 })))).toEqual([]);
  });

  test('cost speed, where enough of it is known', () => {
    const tackAt = 10 * SECOND;
    const speedAt = (t: number) => (t < tackAt ? 3 : t === tackAt + 4 * SECOND ? 1.6 : 2.5);
    expect(tackLoss(speedAt, tackAt)).toBeCloseTo(1.4);
    // Speeds are read from 4 to 9 s, and only those at 8 and 9 s are known; three are needed.
    expect(tackLoss((t) => (t < tackAt - 2 * SECOND ? null : speedAt(t)), tackAt)).toBeNull();
    expect(tackLoss(() => 0.4, tackAt)).toBeNull();
    expect(tackLoss((t) => (t < tackAt ? 3 : 4), tackAt)).toBe(0);
  });

  test('tell of the crew only between steady courses at the usual speed', () => {
    const tackAt = 30 * SECOND;
    const sailing = (hdgAt: (s: number) => number, sog: number) => (t: number) => {
      return { hdg: hdgAt((t - tackAt) / SECOND), sog };
    };
    // Steady sailing is checked from −10 to −3 s and from 6 to 16 s, leaving the tack's own turn
    // out. The usual speed of 3 asks for at least 2.4 before it. The later cases put a second turn
    // inside one of these stretches, at −8 s and after 12 s.
    const tack = (s: number) => (s < 0 ? 45 : 315);
    expect(isFairTack(sailing(tack, 2.5), tackAt, 3)).toBe(true);
    expect(isFairTack(sailing(tack, 2.3), tackAt, 3)).toBe(false);
    expect(
      isFairTack(
        sailing((s) => (s < -8 ? 315 : tack(s)), 3),
        tackAt,
        3,
      ),
    ).toBe(false);
    expect(
      isFairTack(
        sailing((s) => (s > 12 ? 45 : tack(s)), 3),
        tackAt,
        3,
      ),
    ).toBe(false);
    expect(usualSpeed([0.1, null, 3, 2, undefined, 4])).toBe(3);
  });

  test('are ranked by the best of each boat', () => {
    // Negative and infinite losses are skipped, so b drops out, and d comes fourth where three are
    // kept.
    const losses = { a: [0.3, 0.2], b: [-1, Infinity], c: [0.1], d: [0.5], e: [0.4] };
    const tacks = Object.entries(losses).flatMap(([id, all]) => all.map((loss) => ({ id, loss })));
    expect(bestTacks(tacks).map(({ id, loss }) => [id, loss])).toEqual([
      ['c', 0.1],
      ['a', 0.2],
      ['e', 0.4],
    ]);
  });
});

test('speeds are told in knots, and a loss of nothing has no sign', () => {
  expect([kn(5), kn(null)]).toEqual([9.7, null]);
  // A loss of 0.02 m/s is 0.04 kn and rounds to zero; the sign is chosen after rounding, so it
  // shows none.
  expect([0.2, 1.4, 0.02, 0].map((loss) => lossText(loss, kn))).toEqual(['−0.4', '−2.7', '0.0', '0.0']);
  expect(lossText(1.4)).toBe('−2.7');
});

test('the fastest is the first of the fastest, if any sails', () => {
  const boats = [{ sog: null }, { sog: 3, id: 'a' }, { sog: 3, id: 'b' }];
  expect(fastest(boats)).toBe(boats[1]);
  // The speed must exceed 0.5 m/s; exactly that still counts as lying still.
  expect(fastest([{ sog: 0.5 }])).toBeNull();
});
