/*
 * Builds whole venues from a small handmade pack and checks what ends up in the scene, by casting
 * rays down onto the ground meshes and reading the trees' instance matrices. Most tests go through
 * `build`, which hands the pack over directly and gives no water outline; others stub fetch or
 * supply an outline to exercise loading, failure and retries. Changes to the pack replace whole
 * top-level fields, so the shared fixture itself stays as it is.
 */
import { InstancedMesh, Matrix4, type Mesh, Raycaster, Scene, Vector3 } from 'three';
import { afterEach, describe, expect, it, vi } from 'vitest';
import { makeProjector } from '#base/geo';
import type { VenueEntry, VenuePack } from './files/format';
import { buildVenue, LAND_Y, type VenueSummary } from './venue';

/**
 * Latitude first, as the projector takes it; the outlines' GeoJSON positions below put longitude
 * first.
 */
const CENTER: [number, number] = [55, 24];
const proj = makeProjector(...CENTER);
const entry = { id: 'lake', center: CENTER, file: 'lake.json' } as VenueEntry;

/** 2 × 2 km of land around the middle, with a lake 800 m across, an island in it and a lake at the edge. */
const [south, west] = proj.toLatLon(-1000, 1000);
const [north, east] = proj.toLatLon(1000, -1000);
/**
 * A pack ring in tenths of a metre: a starting corner, then steps from point to point, with the
 * closing side left out. square(50) starts at (-500, -500) and goes 1000 east, 1000 north and 1000
 * back west. Its y grows northward, against the scene's z.
 */
const square = (half: number, x = 0, y = 0) => [
  (x - half) * 10,
  (y - half) * 10,
  half * 20,
  0,
  0,
  half * 20,
  -half * 20,
  0,
];
/**
 * The same square run the other way round, from the same corner, as a hole in the land.
 */
const hole = ([x, y, side]: number[]) => [x!, y!, 0, side!, side!, 0, 0, -side!];
/**
 * 41 nodes have 40 gaps of 50 m between them, which spans the 2 km box exactly.
 */
const NODES = 41;
/**
 * The first land polygon has a notch at its east edge, x 600 to 1000 and z 0 to 300, which is the
 * lake there. Its hole is the middle lake, and the second polygon is the island. The cover's runs,
 * 900 + 781, add up to the 41 × 41 nodes.
 */
const pack = {
  v: 4,
  center: CENTER,
  bbox: [west, south, east, north],
  attribution: 'Mapped by hand',
  kinds: ['ordinary'],
  roofs: ['flat'],
  colours: [],
  groups: [],
  b: [[0, 60, 0, 0, 0, -1, -1, -1, [square(10, 600, 600)]]],
  land: [
    [[-10000, -10000, 20000, 0, 0, 7000, -4000, 0, 0, 3000, 4000, 0, 0, 10000, -20000, 0], hole(square(400))],
    [square(50)],
  ],
  height: {
    nx: NODES,
    ny: NODES,
    x0: -10000,
    y0: -10000,
    step: 500,
    h: Array.from({ length: NODES ** 2 }, (_, k) => (k ? 0 : 80)),
    cover: {
      classes: ['forest', 'field'],
      rle: [
        [1, 900],
        [2, 781],
      ],
    },
  },
} as unknown as VenuePack;

const noOutline = { json: async () => null as never };
const build = (parts: Partial<VenuePack> = {}, lite = false, scene = new Scene()) =>
  buildVenue(noOutline, proj, scene, CENTER, { entry, pack: { ...pack, ...parts }, lite });

/** Whether land is drawn at a point: above the water, not the bank below it. */
function hasLand({ group }: VenueSummary, x: number, z: number): boolean {
  // Nothing renders here, so the world matrices that the raycaster relies on have to be brought up
  // to date by hand.
  group.updateMatrixWorld();
  const ground = group.children.filter(({ name }) => /^(land|relief)/.test(name));
  return new Raycaster(new Vector3(x, 500, z), new Vector3(0, -1, 0))
    .intersectObjects(ground)
    .some(({ point }) => point.y > 0.34);
}

function trees({ group }: VenueSummary): [x: number, z: number][] {
  const place = new Matrix4();
  return group.children
    .filter((part) => part instanceof InstancedMesh)
    .flatMap((mesh) =>
      Array.from({ length: mesh.count }, (_, i): [number, number] => {
        // The matrix is shared by all instances, so its position is read out before the next call
        // overwrites it. Elements 12 and 14 are x and z of the translation.
        mesh.getMatrixAt(i, place);
        return [place.elements[12]!, place.elements[14]!];
      }),
    );
}

afterEach(() => {
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
});

it.each([false, true])(
  'draws land exactly where there is land, and trees only on it (phone: %s)',
  async (lite) => {
    const venue = await build({}, lite);
    const wrong = [];
    // Steps of 61 m from -993 keep the samples off the shores, where either answer could come out:
    // the closest is 44, 6 m from the island's edge at 50.
    for (let x = -993; x < 1000; x += 61) {
      for (let z = -993; z < 1000; z += 61) {
        if (hasLand(venue, x, z) === venue.isWater(x, z)) wrong.push([x, z]);
      }
    }
    expect(wrong).toEqual([]);
    expect([venue.isWater(0, 0), venue.isWater(200, 0), venue.isWater(800, 200)]).toEqual([
      false,
      true,
      true,
    ]);
    const planted = trees(venue);
    // Without a least number, the next check would also pass for a venue that has no trees at all.
    expect(planted.length).toBeGreaterThan(300);
    const isOutside = ([x, z]: number[]) => Math.max(Math.abs(x!), Math.abs(z!)) > 1000;
    expect(planted.filter((tree) => venue.isWater(tree[0]!, tree[1]!) || isOutside(tree))).toEqual([]);
    expect(trees(await build({}, lite))).toEqual(planted);
    expect(venue).toMatchObject({
      venue: 'lake',
      exactShore: true,
      relief: true,
      attribution: 'Mapped by hand',
    });
  },
);

it('joins the rough outline to the exact land along the edge of its box', async () => {
  const pond = [
    [1500, 0],
    [1500, 500],
    [700, 500],
    [700, 0],
    [1500, 0],
  ].map(([x, z]) => proj.toLatLon(x!, z!).reverse());
  const outline = { features: [{ geometry: { type: 'Polygon', coordinates: [pond] } }] };
  const api = { json: async () => outline as never };
  const venue = await buildVenue(api, proj, new Scene(), CENTER, { entry, pack });
  // At z = 100, 1400 lies in the pond beyond the box and 900 in the pack's own lake. 1600 is past
  // the pond, on the land drawn around the box, and 500 is the pack's land.
  const drawn = [1400, 900, 1600, 500].map((x) => [hasLand(venue, x, 100), venue.isWater(x, 100)]);
  expect(drawn).toEqual([
    [false, true],
    [false, true],
    [true, false],
    [true, false],
  ]);
});

it('goes on without what cannot be read or built, until it can', async () => {
  vi.useFakeTimers();
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
  vi.stubGlobal('fetch', async () => new Response('', { status: 404 }));
  const line = { json: () => Promise.reject(new Error('no network')) };
  const changed = vi.fn();
  const building = buildVenue(line, proj, new Scene(), CENTER, { entry, onChange: changed });
  // Fake time has to be moved on before the build is awaited, since its waits would otherwise
  // never end.
  await vi.advanceTimersByTimeAsync(20_000);
  const open = await building;
  expect(open).toMatchObject({
    isWhole: false,
    water: false,
    venue: null,
    buildings: null,
    attribution: '',
    landmarks: [],
  });
  expect(open.isWater(0, 0)).toBe(false);
  expect(warn.mock.calls.map(([text]) => text)).toEqual(['venue pack']);
  expect(open.group.children).toEqual([]);
  const pond = [
    [24.001, 55],
    [24.002, 55],
    [24.002, 55.001],
    [24.001, 55],
  ];
  const features = [{ geometry: { type: 'Polygon', coordinates: [pond] } }];
  // The venue was given this same object, so replacing its method lets a later attempt succeed.
  line.json = async () => ({ features }) as never;
  await vi.advanceTimersByTimeAsync(30_000);
  vi.useRealTimers();
  await vi.waitFor(() => expect(changed).toHaveBeenCalled());
  // The pack still answers 404, yet the venue counts as whole: the outline alone is enough, only
  // without an exact shore.
  expect(open).toMatchObject({ isWhole: true, water: true, exactShore: false });
  expect(open.group.children.length).toBeGreaterThan(0);

  // A building without rings costs the venue its buildings, name and attribution, but the land and
  // its trees remain. Unreadable land in a pack handed over directly makes the build fail instead.
  const bare = await build({ b: [[0, 1, 0, 0, 0, -1, -1, -1, null]] as never });
  expect(bare).toMatchObject({ water: true, venue: null, buildings: null, attribution: '' });
  expect(trees(bare).length).toBeGreaterThan(300);

  await expect(build({ land: [5] as never })).rejects.toThrow();
});

describe('a pack with something absurd in it', () => {
  const [house] = pack.b;
  const houseAt = (...ring: unknown[]) => [0, 60, 0, 0, 0, -1, -1, -1, [ring]];
  const { land, height } = pack;
  // Huge but finite, so it survives the trip through JSON, where Infinity would turn into null.
  const FAR = 1e300;
  const whole = { exactShore: true, relief: true };
  // Each row gives the fields to replace and what must be left. Bad entries in a list cost only
  // themselves, a bad height grid costs the relief, and a bad box or land list costs both the
  // exact shore and the relief. The one good house stays in every case.
  it.each<[string, object, object]>([
    [
      'buildings',
      { b: [null, houseAt(), houseAt(0, 0, FAR, 0, 0, 9), houseAt(0, 0, 9e5, 0, 0, 9), house] },
      whole,
    ],
    ['land', { land: [5, [[0, 0, FAR, 0, 0, 9]], [...land![0]!, 'hole'], ...land!] }, whole],
    ['cover', { height: { ...height, cover: { classes: ['field'], rle: [7] } } }, whole],
    ['a dense grid', { height: { ...height, step: 1e-6 } }, { exactShore: true, relief: false }],
    [
      'a height',
      { height: { ...height, h: [FAR, ...height!.h.slice(1)] } },
      { exactShore: true, relief: false },
    ],
    ['no list of land', { land: 'all' }, { exactShore: false, relief: false }],
    ['a box', { bbox: [-FAR, south, FAR, north] }, { exactShore: false, relief: false }],
  ])('keeps its town: %s', async (_, parts, left) => {
    vi.stubGlobal('fetch', async () => Response.json({ ...pack, ...parts }));
    const venue = await buildVenue(noOutline, proj, new Scene(), CENTER, { entry });
    expect(venue).toMatchObject({ ...left, buildings: { buildings: 1, dropped: 0 } });
  });
});

/** 2 km of sea with a tilted island, in a box that is a hair wider than its height grid. */
const islet = {
  bbox: [west - 1e-7, south - 1e-7, east + 1e-7, north + 1e-7],
  b: [],
  land: [[[-4100, -1300, 5000, -2100, 3300, 4200, -4700, 3900]]],
} as unknown as Partial<VenuePack>;

it('closes the ground without gaps between its whole cells and those cut along the shore', async () => {
  const venue = await build(islet);
  const relief = venue.group.getObjectByName('relief') as Mesh;
  const { position } = relief.geometry.attributes;
  const index = relief.geometry.index!.array;
  // Holds the sides seen an odd number of times so far: a side shared by two triangles is entered
  // by the first and deleted by the second. What remains borders on nothing.
  const open = new Map<string, [x: number, z: number]>();
  for (let i = 0; i < index.length; i += 3) {
    const corners = [0, 1, 2].map((k) => new Vector3().fromBufferAttribute(position!, index[i + k]!));
    // Triangles that reach below the land belong to the bank, not to the surface being checked.
    if (corners.some(({ y }) => y < LAND_Y - 0.01)) continue;
    // Rounding to centimetres lets corners match that differ only by float error. Triangles that
    // collapse through it have no sides worth counting.
    const [a, b, c] = corners.map(({ x, z }) => `${x.toFixed(2)},${z.toFixed(2)}`);
    if (a === b || b === c || c === a) continue;
    corners.forEach((from, k) => {
      const to = corners[(k + 1) % 3]!;
      const ends = [[a, b, c][k], [a, b, c][(k + 1) % 3]].sort().join(' ');
      if (!open.delete(ends)) open.set(ends, [(from.x + to.x) / 2, (from.z + to.z) / 2]);
    });
  }
  // An open side is expected at the shore, so it counts as a gap only if there is land a metre
  // away in all four directions.
  const isInland = ([x, z]: [number, number]) =>
    [-1, 1].every((d) => !venue.isWater(x + d, z) && !venue.isWater(x, z + d));
  expect(open.size).toBeGreaterThan(20);
  expect([...open.values()].filter(isInland)).toEqual([]);
});

it('draws no land along the edge of a box out at sea', async () => {
  const venue = await build(islet);
  expect(
    [-1030, -1010, 1010, 1030].filter((far) => hasLand(venue, far, 5) || hasLand(venue, 5, far)),
  ).toEqual([]);
});

// The land ends at x = 998.5, 1.5 m before the edge. The surroundings are looked up at 0.998 of
// the way, x = 998, which still finds it.
it('goes on beyond the box also where the drawn shore ends a little short of its edge', async () => {
  const short = [[[-10000, -10000, 19985, 0, 0, 20000, -19985, 0]]];
  const venue = await build({ land: short });
  expect(hasLand(venue, 3000, 0)).toBe(true);
});

it('keeps land level where the height grid does not reach', async () => {
  // 21 rows from the south edge reach only to the middle, so the half with negative z has no
  // heights. There the ground must stay at the level of the land.
  const h = Array.from({ length: NODES * 21 }, (_, k) => (k ? 0 : 300));
  const venue = await build({ b: [], height: { ...pack.height!, ny: 21, h } });
  const relief = venue.group.getObjectByName('relief') as Mesh;
  const heightAt = (x: number, z: number) =>
    new Raycaster(new Vector3(x, 500, z), new Vector3(0, -1, 0)).intersectObject(relief)[0]!.point.y - LAND_Y;
  expect(heightAt(-420, 420)).toBeGreaterThan(5);
  expect(heightAt(-420, -420)).toBeCloseTo(0);
});

it('leaves nothing in the scene once released', async () => {
  const scene = new Scene();
  const venue = await build({}, false, scene);
  const held = new Set<string>();
  venue.group.traverse((part) => {
    const { geometry } = part as Mesh;
    if (!geometry) return;
    held.add(part.name);
    geometry.addEventListener('dispose', () => held.delete(part.name));
  });
  // Makes sure that there was something to release before the empty set is taken as proof.
  expect(held.size).toBeGreaterThan(3);
  venue.dispose();
  expect([held.size, scene.children.length]).toEqual([0, 0]);
});
