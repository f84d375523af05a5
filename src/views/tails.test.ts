/*
 * Runs tails against two-dimensional circular sailing whose true place is known for each moment,
 * so drawn, walked and tapped points can be compared with it. The setup's pose function serves
 * both as the track source and as the means of placing the boats, and its mutable `world` lets a
 * test open holes, shift the track or count reads. A frame poses the boats first and updates the
 * tails after, since the newest point comes from the boat's own position.
 */
import { PerspectiveCamera, Scene, Vector3 } from 'three';
import { expect, test } from 'vitest';
import { ACC_BANDS, TACK_COLOURS } from '#session/tracks/colors';
import type { Pose } from '#session/types';
import type { Fleet, FleetBoat } from '#world/fleet/boats';
import type { View } from '#world/scene/scene';
import { makeUniforms } from '#world/scene/uniforms';
import { Tails, type TailTracks } from './tails';

const START = Date.UTC(2025, 6, 5, 9);
const HOUR = 3_600_000;
/**
 * At 2 m/s on a 50 m radius a boat turns 0.04 rad a second and needs about 157 s for a full
 * circle.
 */
const SPEED = 2;
const RADIUS = 50;

/** Boats sail round a circle, each around a centre of its own; `shiftOf` moves what the tracks say. */
function setUp(ids = ['a', 'b'], end = START + HOUR) {
  const world = {
    reads: 0,
    shiftOf: (_t: number) => 0,
    isGone: (_t: number) => false,
  };
  const poseAt = (id: string, t: number): Pose | null => {
    world.reads++;
    if (world.isGone(t)) return null;
    const angle = ((t - START) / 1000) * (SPEED / RADIUS);
    const x = ids.indexOf(id) * 1000 + RADIUS * Math.sin(angle) + world.shiftOf(t);
    const hdg = (90 + (angle * 180) / Math.PI) % 360;
    return { x, z: -RADIUS * Math.cos(angle), hdg, cog: hdg, sog: SPEED, heel: 0, pitch: 0, att: false };
  };
  const boats = new Map(
    ids.map((id) => {
      const info = { id, model: id === 'mark' ? 'buoy' : 'optimist', color: '#ff0000' };
      return [id, { info, visible: true, root: { position: new Vector3() } } as unknown as FleetBoat];
    }),
  );
  const fleet = { boats, hidden: new Set<string>(), get: (id: string) => boats.get(id) };
  const view = { scene: new Scene(), uniforms: makeUniforms(), mapMode: false };
  const tracks: TailTracks = { sample: poseAt, onUpdate: null };
  const tails = new Tails(view as View, fleet as unknown as Fleet, tracks, { start: START, end }, 'a');
  /** Poses the fleet, as the page does first in every frame. */
  const show = (t: number) => {
    for (const [id, b] of boats) {
      const pose = poseAt(id, t);
      b.visible = pose !== null;
      if (pose) b.root.position.set(pose.x, 0, pose.z);
    }
    // Posing the boats went through the same counter, so it is cleared here and `reads` holds just
    // what the update asked for.
    world.reads = 0;
    tails.update(t);
  };
  const walk = (id: string, t: number, max = 400) => {
    const points: { x: number; z: number; age: number; index: number; isHead: boolean; t: number }[] = [];
    tails.eachPoint(id, t, max, (x, z, age, index, _isNow, isHead, moment) =>
      points.push({ x, z, age, index, isHead, t: moment }),
    );
    return points;
  };
  return { world, poseAt, fleet, view, tracks, tails, show, walk };
}

test('the map gets a tail that lies on the track, thinned out, and ends at the boat', () => {
  const { tails, walk, show, poseAt } = setUp();
  const now = START + 1_800_400;
  show(now);
  for (const [mode, length] of [
    ['2', 120_000],
    ['10', 600_000],
    ['all', now - START],
  ] as const) {
    // No update follows the change of length, so the walk over 10 minutes or the whole session
    // must deliver places that the one earlier frame, at 2 minutes, had no reason to read.
    tails.setMode(mode);
    const points = walk('b', now);
    expect(points.length).toBeLessThan(410);
    expect(points.length).toBeGreaterThan(130);
    expect(now - points[0]!.t).toBeGreaterThan(0.97 * length);
    expect(points.at(-1)).toMatchObject({ t: now, age: 0 });
    points.forEach((point, i) => {
      const truth = poseAt('b', point.t)!;
      expect(Math.hypot(point.x - truth.x, point.z - truth.z)).toBeLessThan(0.01);
      if (i > 0) expect(point.t).toBeGreaterThan(points[i - 1]!.t);
    });
  }
});

test('a point stays chosen while the boat sails on', () => {
  const { tails, walk, show } = setUp();
  tails.setMode('10');
  const momentsAt = (t: number) => {
    show(t);
    return walk('a', t).map((point) => point.t);
  };
  const before = momentsAt(START + 1_800_000);
  const after = new Set(momentsAt(START + 1_801_000));
  const lost = before.filter((t) => !after.has(t));
  // The oldest, the boat itself, and one where the fine part begins.
  expect(lost.length).toBeLessThanOrEqual(3);
});

test('a hole breaks the line, and a tap finds neither the hole nor what is behind the camera', () => {
  const { world, tails, walk, show, poseAt } = setUp();
  const now = START + 600_000;
  // Set before the first frame, so that the slots in the hole are read as having no position.
  world.isGone = (t) => t > now - 60_500 && t < now - 30_500;
  show(now);
  const gaps = walk('a', now).filter((point) => Number.isNaN(point.x));
  expect(gaps.length).toBeGreaterThan(10);
  expect(gaps.every(({ t }) => t > now - 62_000 && t < now - 29_000)).toBe(true);

  const camera = new PerspectiveCamera(60, 1, 0.1, 1000);
  camera.position.set(0, 200, 0);
  // The tiny z keeps the line of sight from being parallel to the camera's up vector, which would
  // leave its roll undefined.
  camera.lookAt(0, 0, 0.001);
  camera.updateMatrixWorld();
  const tapAt = (t: number, maxPx: number) => {
    // The hole is lifted only to learn where the boat really was; the tails keep the empty slots
    // they read before, as no update follows.
    world.isGone = () => false;
    const { x, z } = poseAt('a', t)!;
    const place = new Vector3(x, 0, z).project(camera);
    return tails.pickTrack(camera, 800, 800, (place.x + 1) * 400, (1 - place.y) * 400, maxPx);
  };
  const hit = tapAt(now - 20_300, 25);
  expect(hit).toMatchObject({ id: 'a' });
  expect(hit!.t).toBeCloseTo(now - 20_300, -2);
  // The two-minute tail is shorter than the 157 s of a circle, so no older stretch crosses the
  // hole. Its ends are about 14 s of sailing away from this tap, far beyond 5 px.
  expect(tapAt(now - 45_000, 5)).toBeNull();
  camera.lookAt(0, 400, 0);
  camera.updateMatrixWorld();
  // The camera now looks straight up, and the huge limit leaves being behind it as the only ground
  // for refusal.
  expect(tails.pickTrack(camera, 800, 800, 400, 400, 1e6)).toBeNull();
});

test('better data replaces what it covers, and only that', () => {
  const { world, tracks, tails, walk, show } = setUp();
  const now = START + 900_000;
  show(now);
  show(now + 1000);
  // The time moved on by one slot, so each of the two boats needs one new pose.
  expect(world.reads).toBe(2);

  world.shiftOf = () => 7;
  const before = walk('a', now + 1000);
  // The chunk starts earlier than `from`, so forgetting begins one slot before `from`, at now − 31
  // s; older slots keep their unshifted places.
  tracks.onUpdate!(START + 600_000, now - 30_000);
  show(now + 1000);
  const after = walk('a', now + 1000);
  after.forEach((point, i) => {
    // Near that border a curve is bent by old and new slots together, so its points move by
    // something between 0 and 7 m. The live point comes from the boat, not from the slots.
    if (point.t === now + 1000 || Math.abs(point.t - now + 31_000) < 2000) return;
    expect(point.x - before[i]!.x).toBeCloseTo(point.t < now - 31_000 ? 0 : 7, 3);
  });
  expect(tails.per.size).toBe(2);
});

test('whoever listened to the tracks before still hears of them', () => {
  const { view, fleet, tracks } = setUp();
  const heard: unknown[] = [];
  // This replaces the handler that the setup's own tails installed, and must come before the next
  // constructor, which wraps whatever it finds.
  tracks.onUpdate = (...news) => heard.push(news);
  new Tails(view as View, fleet as unknown as Fleet, tracks, { start: START, end: START + HOUR }, null);
  tracks.onUpdate(5, 6);
  expect(heard).toEqual([[5, 6]]);
});

test('a whole track is read over several frames, each within its budget', () => {
  const ids = Array.from({ length: 60 }, (_, i) => `boat-${i}`);
  const { world, tails, show } = setUp(ids);
  const now = START + 1_000_000;
  // This frame goes unchecked: the newest 120 slots of 60 boats are filled without a budget, some
  // 7200 reads.
  show(now);
  tails.setMode('all');
  let frames = 0;
  do {
    show(now);
    expect(world.reads).toBeLessThanOrEqual(1500);
    frames++;
  } while (world.reads > 0 && frames < 1000);
  // About 880 older slots remain for each of 60 boats, 52,800 reads in all; at 1500 a frame that
  // takes 36 frames, and one more that reads nothing ends the loop.
  expect(frames).toBeGreaterThan(30);
  expect(frames).toBeLessThan(50);
});

test('a live session grows past its grid and takes new boats; a cut starts a new grid', () => {
  const { world, fleet, tails, show, walk } = setUp(['a', 'b', 'c'], START + 60_000);
  const late = { ...fleet.boats.get('c')!, info: { ...fleet.boats.get('c')!.info, id: 'late' } } as FleetBoat;
  show(START + 60_000);
  const before = walk('c', START + 60_000);
  tails.setEnd(START + 300_000);
  tails.addBoat(late);
  world.isGone = () => true;
  expect(tails.per.size).toBe(4);
  tails.setMode('10');
  world.isGone = () => false;
  show(START + 300_000);
  const grown = walk('c', START + 300_000, 4000);
  // Both walks start at slot 0, because 2 and 10 minutes each reach back past the session's start;
  // the place there must survive the longer grid and the added boat.
  expect(grown.find(({ t }) => t === before[0]!.t)).toMatchObject({ x: before[0]!.x, z: before[0]!.z });
  expect(tails.tEnd).toBe(START + 300_000);

  // The end comes first, then the start. The new grid begins on a half second, and ten minutes
  // reach past it, so the first point is the new start itself.
  tails.reset(START + 200_000, START + 100_500);
  show(START + 200_000);
  const cut = walk('c', START + 200_000);
  expect(cut[0]!.t).toBe(START + 100_500);
  expect(cut.every(({ x }) => !Number.isNaN(x))).toBe(true);
});

test('what is drawn follows the length, the looped stretch, hidden boats and the map', () => {
  const { fleet, view, tails, show, walk } = setUp(['a', 'b', 'mark']);
  const now = START + 1_200_000;
  const drawn = () => {
    show(now);
    // With the group hidden an update returns early and leaves each ribbon's flag from the last
    // drawn frame, so the group has to be asked first.
    if (!tails.group.visible) return [];
    return Array.from(tails.per).flatMap(([id, ribbon]) => (ribbon.mesh.visible ? [id] : []));
  };
  expect(drawn()).toEqual(['a', 'b']);
  tails.setMode('0');
  expect(drawn()).toEqual([]);
  expect(walk('a', now)).toEqual([]);

  tails.span = [now - 300_000, now + 60_000];
  expect(drawn()).toEqual(['a']);
  // Now is slot 1200, so the stretch runs from 1200 − 300 = 900 to 1200 + 60 = 1260. It ends
  // beyond the boat, hence no head; the fade is twice its 360 s.
  expect(tails.per.get('a')).toMatchObject({ drawA: 900, drawZ: 1260, drawHead: false });
  expect(tails.per.get('a')!.mat.uniforms.uLen.value).toBe(720);
  const points = walk('a', now);
  expect([points[0]!.t, points.at(-1)!.t]).toEqual(tails.span);

  tails.span = null;
  // An unknown length falls back to two minutes.
  tails.setMode('no such length');
  fleet.hidden.add('a');
  expect(drawn()).toEqual(['b']);
  view.mapMode = true;
  expect(drawn()).toEqual([]);
  // Map mode stops only the drawing on the water; the map itself still gets its points.
  expect(walk('b', now)).not.toEqual([]);
  view.mapMode = false;
  tails.setMeaning('off');
  expect(drawn()).toEqual([]);
  expect(walk('b', now)).toEqual([]);
});

test('the map has the colours of each meaning', () => {
  const { tails, show, walk } = setUp();
  const now = START + 600_000;
  show(now);
  const point = walk('a', now).at(-5)!;
  const colour = () => tails.cssColor('a', point.index, 'own', point.isHead);
  expect(colour()).toBe('own');

  tails.setMeaning('tack');
  expect(colour()).toBe(TACK_COLOURS.none);
  // The same formula as the pose's heading. The colour uses the slot at or before the point, at
  // most a second or 2.3° off, which the 45° to either side easily absorbs.
  const heading = (90 + (((point.t - START) / 1000) * SPEED * 180) / Math.PI / RADIUS) % 360;
  tails.setWind((heading + 45) % 360);
  expect(colour()).toBe(TACK_COLOURS.stb);
  tails.setWind((heading + 315) % 360);
  expect(colour()).toBe(TACK_COLOURS.port);

  tails.setMeaning('acc');
  expect(colour()).toBe(ACC_BANDS[5][1]);
  // Slices count from 1, so slice 10 covers minutes 9 to 10 and ends just before START + 600,000.
  // Slice 99 lies outside the 60 bins and is dropped, and the second, empty answer must not
  // replace the first.
  const answer = { from_ms: START, step_ms: 60_000, bins: 60, rows: [{ b: 10, acc_avg: 2 }, { b: 99 }] };
  tails.setBoatBins('a', answer);
  tails.setBoatBins('a', { ...answer, rows: [] });
  expect(tails.accAt('a', START + 599_999)).toBe(2);
  expect(tails.accAt('a', START + 600_000)).toBe(-1);
  expect(colour()).toBe(ACC_BANDS[2][1]);
});
