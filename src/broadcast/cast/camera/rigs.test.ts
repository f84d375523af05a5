/*
 * Frames shots in small made-up scenes and projects places on the water through the resulting
 * camera, to see whether they land in the picture. Most tests go through `cutTo`, which takes a
 * new `ShotCamera` straight to the pose that `frameShot` wants; the lens test reads the wanted
 * pose itself, and the last one glides over many frames. The scene and its `Sight` are shared, so
 * the sight is restarted before a new sequence of shots.
 */
import { PerspectiveCamera, Vector3 } from 'three';
import { describe, expect, test } from 'vitest';
import type { ShotKind } from '../../director/types';
import type { ScenePoint } from '../../types';
import { frameShot, type RigBoat, type RigScene } from './rigs';
import { ShotCamera } from './shotcamera';
import { Sight } from './sight';

/**
 * Metres. Camera distances follow from it: a chase starts 6.5 * 4 + 9 = 35 m from the boat.
 */
const LENGTH = 4;

const scene: RigScene = {
  boats: new Map([
    ['a', boat(0, 0, 45)],
    ['b', boat(8, 6, 45)],
  ]),
  middle: [0, 0],
  start: [
    [-40, 30],
    [40, 30],
  ],
  finish: null,
  marks: [{ p: [60, -60] }],
  mark: [60, -60],
  from: null,
  finisher: null,
  home: new Set(),
  sight: new Sight(),
  twd: 0,
  wallS: 100,
  aspect: 16 / 9,
  isWater: null,
};

/**
 * Shot, ids, and the places on the water (x, z) that have to be seen in it.
 */
const SHOTS: [ShotKind, string[], ScenePoint[]][] = [
  [
    'WIDE',
    [],
    [
      [0, 0],
      [-40, 30],
      [40, 30],
    ],
  ],
  [
    'START',
    [],
    [
      [-40, 30],
      [40, 30],
      [0, 30],
    ],
  ],
  [
    'FINISH',
    [],
    [
      [-40, 30],
      [40, 30],
    ],
  ],
  [
    'MARK',
    [],
    [
      [60, -60],
      [0, 0],
    ],
  ],
  [
    'DUEL',
    ['a', 'b'],
    [
      [0, 0],
      [8, 6],
    ],
  ],
  ['TACK', ['a'], [[0, 0]]],
  ['LEADER', ['a'], [[0, 0]]],
  ['FOLLOW', ['b'], [[8, 6]]],
  ['ONBOARD', ['b'], [[8, 6]]],
];

test.each(SHOTS)('%s shows what it is about, with a level horizon', (kind, ids, subjects) => {
  const camera = cutTo(scene, kind, ids);
  for (const [x, z] of subjects) {
    // Projected, the picture's edges are at -1 and 1, so 0.8 leaves a margin. A place behind the
    // camera can have a fitting x and y as well, but its z is above 1.
    const seen = new Vector3(x, 1, z).project(camera);
    expect(Math.abs(seen.x)).toBeLessThan(0.8);
    expect(Math.abs(seen.y)).toBeLessThan(0.8);
    expect(seen.z).toBeLessThan(1);
  }
  // The camera's own right-hand axis has no height, so it doesn't roll.
  expect(new Vector3(1, 0, 0).applyQuaternion(camera.quaternion).y).toBeCloseTo(0);
});

test.each([45, 20, 5, 0])(
  'a boat that is %i m before the finish is in the picture with its way to the line',
  (metres) => {
    const line = scene.start!;
    const boats = new Map([
      ['next', boat(10, 30 + metres, 0)],
      ['home', boat(-20, 0, 0)],
    ]);
    const camera = cutTo({ ...scene, boats, start: null, finish: line, finisher: 'next' }, 'FINISH');
    // The line lies at z = 30 and the lens takes in at most 4 m of the way to it: for a boat 20 m
    // before it, z = 46 and z = 50 must be seen.
    for (const z of [30 + Math.max(0, metres - 4), 30 + metres]) {
      const seen = new Vector3(10, 1, z).project(camera);
      expect(Math.abs(seen.x)).toBeLessThan(0.8);
      expect(Math.abs(seen.y)).toBeLessThan(0.8);
      expect(seen.z).toBeLessThan(1);
    }
  },
);

test.each([
  [
    'that round it',
    [
      [-1, 4],
      [-17, 5],
      [2, -3],
    ],
  ],
  [
    'that come to it from both sides',
    [
      [40, 40],
      [-45, 45],
    ],
  ],
] as [string, ScenePoint[]][])('a mark is seen with all boats %s', (_how, places) => {
  const [x, z] = scene.mark!;
  const boats = new Map(places.map(([aside, down], i) => [`${i}`, boat(x + aside, z + down, 200)]));
  // `afar` is 100 m from the mark. With the nearest boat at 57 m, as in the second case, it is 43
  // m further off, past the 40 at which a boat no longer widens the view.
  const withAfar = new Map([...boats, ['afar', boat(x - 80, z + 60, 200)]]);
  const withHome = new Map([...withAfar, ['home', boat(x + 30, z, 90)]]);
  // The second is a screen that stands upright: about 0.46, below the 0.9 under which `frameShot`
  // widens the lens.
  for (const aspect of [16 / 9, 390 / 844]) {
    const racing: RigScene = { ...scene, boats: withAfar, from: [x, z + 300], aspect };
    const camera = cutTo(racing, 'MARK');
    for (const { root } of boats.values()) {
      const seen = root.position.clone().setY(1).project(camera);
      // About what the panels leave free.
      expect(Math.abs(seen.x) * Math.max(1, aspect)).toBeLessThan(1);
      expect(Math.abs(seen.y)).toBeLessThan(0.8);
    }
    const after = cutTo({ ...racing, boats: withHome, home: new Set(['home']) }, 'MARK');
    // One more boat 30 m from the mark would change the view if it weren't in `home`. The matrix
    // holds place and direction but not the lens, so `fov` is compared apart.
    expect(after.matrixWorld).toEqual(camera.matrixWorld);
    expect(after.fov).toBe(camera.fov);
  }
});

test('the lens does not pump when boats leave a mark while others come to it', () => {
  const [x, z] = scene.mark!;
  const leaver = boat(x + 19, z, 200);
  const rounding: RigScene = {
    ...scene,
    boats: new Map([
      ['a', leaver],
      ['b', boat(x - 3, z + 3, 200)],
    ]),
  };
  const { want } = new ShotCamera();
  rounding.sight.restart();
  frameShot(rounding, { kind: 'MARK', ids: [] }, want);
  // Kept as a number, since the next `frameShot` writes into the same pose.
  const { fov } = want;
  // From 19 m to 119 m off the mark: the leaver no longer counts for the view. The sight isn't
  // restarted, so it can still hold the wider span 2 s later.
  leaver.root.position.x += 100;
  frameShot({ ...rounding, wallS: rounding.wallS + 2 }, { kind: 'MARK', ids: [] }, want);
  expect(want.fov).toBeGreaterThan(0.85 * fov);
});

test('a finish is seen past those who are home, and a duel with both boats apart', () => {
  const crowd = Array.from(
    { length: 8 },
    (_, i) => [`home${i}`, boat(18 + 3 * i, 28 + (i % 3), 90)] as const,
  );
  const boats = new Map([['next', boat(10, 33, 0)], ...crowd]);
  const finish = cutTo({ ...scene, boats, finish: scene.start, finisher: 'next' }, 'FINISH');
  const to = boats.get('next')!.root.position.clone().sub(finish.position).setY(0);
  for (const [, { root }] of crowd) {
    const there = root.position.clone().sub(finish.position).setY(0);
    // Each boat that is home must be further from the camera than the finisher, or more than 0.2
    // rad (11 degrees) to its side.
    expect(there.length() > to.length() || there.angleTo(to) > 0.2).toBe(true);
  }

  // Side by side, as the camera would look.
  const pair = new Map([
    ['a', boat(0, 0, 0)],
    ['b', boat(4, 2, 0)],
  ]);
  // The shot begins 28 m abeam and 12.6 m back, nearly along the 4 : 2 line from one boat to the
  // other, so `sight.clear` has to bring them apart.
  const duel = cutTo({ ...scene, boats: pair }, 'DUEL', ['a', 'b']);
  const [a, b] = [...pair.values()].map(({ root }) => root.position.clone().setY(1).project(duel).x);
  expect(Math.abs(a! - b!)).toBeGreaterThan(0.2);
});

test('without what it is about, a shot shows the whole course', () => {
  const empty: RigScene = { ...scene, boats: new Map(), start: null, mark: null };
  const wide = cutTo(empty, 'WIDE').position;
  // `marks` is still filled, so the wide shot has something to frame when boats, start and mark
  // are gone.
  for (const [kind, ids] of SHOTS) expect(cutTo(empty, kind, ids).position).toEqual(wide);
  const oneLeft = { ...scene, boats: new Map([['b', scene.boats.get('b')!]]) };
  // A duel with one boat missing falls back to a chase of its first id.
  expect(cutTo(oneLeft, 'DUEL', ['b', 'gone']).position).toEqual(cutTo(oneLeft, 'LEADER', ['b']).position);
});

describe('the camera keeps out of', () => {
  test('the shore', () => {
    const afar = cutTo(scene, 'LEADER', ['a']).position;
    // A round lake of 25 m, less than the chase's 35 m, so the camera has to come nearer along its
    // line of sight.
    const isWater = (x: number, z: number) => Math.hypot(x, z) < 25;
    const near = cutTo({ ...scene, isWater }, 'LEADER', ['a']).position;
    expect(isWater(afar.x, afar.z)).toBe(false);
    expect(isWater(near.x, near.z)).toBe(true);
    // With no water at any share of the distance the camera goes up to 60 m instead.
    expect(cutTo({ ...scene, isWater: () => false }, 'LEADER', ['a']).position.y).toBeGreaterThan(50);
  });

  test('a sail', () => {
    const { x, y, z } = cutTo(scene, 'START').position;
    // The 80 m line puts the camera at 0.035 * 80 + 5 = 7.8 m. A 12 m mast right below it lifts it
    // to 13.5 m.
    const boats = new Map([...scene.boats, ['tall', { ...boat(x, z, 0), mastTop: new Vector3(0, 12, 0) }]]);
    expect(y).toBeLessThan(12);
    expect(cutTo({ ...scene, boats }, 'START').position.y).toBeGreaterThan(12);
  });
});

test('from shot to shot it sets off gently, and a boat in a fast replay stays in the picture', () => {
  const shots = new ShotCamera();
  const camera = new PerspectiveCamera(50, 16 / 9, 0.5, 10_000);
  const show = (id: string) => {
    frameShot(scene, { kind: 'LEADER', ids: [id] }, shots.want);
    // A new id only notes where the boat is; from the next frame on, its movement carries the
    // camera along.
    shots.follow(id, scene.boats.get(id)!.root.position);
    const before = camera.position.clone();
    shots.update(camera, 1 / 30);
    return camera.position.distanceTo(before);
  };
  show('a');
  const ways = Array.from({ length: 150 }, () => show('b'));
  // The first step is small because the pose follows a second one that has itself just set off.
  expect(ways[0]!).toBeLessThan(0.3 * Math.max(...ways));
  expect(ways.at(-1)!).toBeLessThan(0.01);

  const { position } = scene.boats.get('b')!.root;
  for (let i = 0; i < 90; i++) {
    // 2 m a frame is 60 m/s; by its lag of 1.1 s alone the camera would fall some 66 m behind.
    // This moves the shared scene's own `b`, 180 m in all, so tests that expect it at (8, 6) have
    // to run earlier.
    position.x += 2;
    show('b');
  }
  camera.updateMatrixWorld();
  expect(Math.abs(position.clone().project(camera).x)).toBeLessThan(0.5);
});

function cutTo(scene: RigScene, kind: ShotKind, ids: string[] = []): PerspectiveCamera {
  const shots = new ShotCamera();
  const camera = new PerspectiveCamera(50, scene.aspect, 0.5, 10_000);
  scene.sight.restart();
  frameShot(scene, { kind, ids }, shots.want);
  // A camera not yet placed ignores `dt` and takes the whole step, so 0 is enough.
  shots.update(camera, 0);
  // No renderer does this here, and `project` needs the matrices up to date.
  camera.updateMatrixWorld();
  return camera;
}

/**
 * x grows to the east and z to the south, so a boat with `hdg` 0 sails toward smaller z.
 */
function boat(x: number, z: number, hdg: number): RigBoat {
  return {
    visible: true,
    length: LENGTH,
    hdg,
    mastTop: new Vector3(0, 5, 0),
    info: { role: 'sailor' },
    root: { position: new Vector3(x, 0, z) },
  };
}
