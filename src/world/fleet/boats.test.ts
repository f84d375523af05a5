/*
 * Drives a real `Fleet` on real three.js nodes, with a fake page, a fake clock and a table of
 * poses in place of recorded tracks. A test fills `poses`, makes its fleet with `fleetOf`, and
 * calls `show` to move the clock and the playhead one frame. To move a boat it puts another pose
 * in the table and shows a later moment. What it then reads are the boat's record, its scene
 * nodes, or the label elements. Clock, stubs, table and labels are set up anew for each test.
 */
import {
  BoxGeometry,
  Color,
  Group,
  Mesh,
  MeshStandardMaterial,
  PerspectiveCamera,
  Scene,
  Vector3,
} from 'three';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { JumpRecord, Pose, RosterEntry } from '#session/types';
import type { View } from '../scene/scene';
import { Fleet, type FleetBoat } from './boats';
import { templateFor } from './models';
import type { Splash } from './splash';

const FRAME_S = 1 / 60;

/** Just enough of a page element for labels. */
class FakeElement {
  style = {};
  className = '';
  textContent = '';
  hidden = false;
  children: FakeElement[] = [];
  parent: FakeElement | null = null;
  classList = { toggle: () => {} };
  append(...added: FakeElement[]): void {
    for (const child of added) child.parent = this;
    this.children.push(...added);
  }
  remove(): void {
    this.parent?.children.splice(this.parent.children.indexOf(this), 1);
  }
}

let poses: Record<string, Pose>;
/**
 * Receives the boats' labels in the order the boats are built, which need not be the order of the
 * fleet's map.
 */
let labels: FakeElement;

beforeEach(() => {
  // Glides run on `performance.now()`, so only that is faked; promises and timeouts stay real
  // unless a test fakes them too.
  vi.useFakeTimers({ toFake: ['performance'] });
  vi.stubGlobal('document', { createElement: () => new FakeElement() });
  vi.stubGlobal('location', { search: '', hash: '#boatlod=low' });
  poses = {};
  labels = new FakeElement();
});

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

function entry(id: string, model: RosterEntry['model'] = 'optimist'): RosterEntry {
  const crew = { display_name: null, boat_name: null, sail_number: null, source: null };
  return { id, name: id, sail: '', model, color: '#ff0000', crew } as RosterEntry;
}

function pose(more: Partial<Pose> = {}): Pose {
  return { x: 0, z: 0, hdg: 0, cog: 0, sog: 2, heel: 0, pitch: 0, att: true, ...more };
}

/** A fleet of Optimists that are only boxes. */
async function fleetOf(...ids: string[]): Promise<Fleet> {
  const view = { scene: new Scene(), camera: new PerspectiveCamera(), mapMode: false, swellAt: () => 0 };
  // Looks `poses` up at each call, so replacing one entry or the whole table counts from the next
  // sample. An id without an entry gives null, and its boat is not drawn.
  const tracks = { sample: (id: string) => poses[id] ?? null };
  const roster = ids.map((id) => entry(id));
  const fleet = new Fleet(view as unknown as View, roster, tracks, labels as unknown as HTMLElement);
  // The box is 2 m long with its middle at the origin, so the bow is at z = 1. It has no node
  // named `mast`, so boats made from it get no vane.
  fleet.templates.set(
    'optimist',
    new Group().add(new Mesh(new BoxGeometry(1, 1, 2), new MeshStandardMaterial())),
  );
  await fleet.load();
  return fleet;
}

/** Shows moment `t` a frame later. */
function show(fleet: Fleet, t: number): void {
  vi.advanceTimersByTime(1000 * FRAME_S);
  fleet.update(t, FRAME_S, null, t / 1000);
}

/** Where a point of the boat's own frame is in the scene. */
function pointOf(b: FleetBoat, x: number, y: number, z: number): Vector3 {
  // Going through `att` brings in heel and pitch as well as place and heading. The bow is toward
  // +z and starboard toward -x.
  return b.att.localToWorld(new Vector3(x, y, z));
}

test('a boat points along its heading, starboard side down and bow up', async () => {
  poses.a = pose({ x: 10, hdg: 90, heel: 20, pitch: 5 });
  const fleet = await fleetOf('a');
  show(fleet, 0);
  const b = fleet.get('a')!;
  // Heading 90 turns the bow toward +x: 10 + cos 5° is about 11, and the bow rises by sin 5°,
  // about 0.09. Starboard then faces +z, at cos 20° = 0.94, and sinks by about 0.34.
  const bow = pointOf(b, 0, 0, 1);
  expect(bow.x).toBeCloseTo(11, 1);
  expect(bow.y).toBeGreaterThan(0.05);
  const starboard = pointOf(b, -1, 0, 0);
  expect(starboard.z).toBeGreaterThan(0.9);
  expect(starboard.y).toBeLessThan(-0.3);
});

test('a boat turns and heels softly while playing, and at once after a seek', async () => {
  poses.a = pose({ hdg: 350 });
  const fleet = await fleetOf('a');
  show(fleet, 0);
  // The short way from 350 to 10 is through north, so the drawn heading has to grow. With a lag of
  // 0.22 s one frame's `follow` is about 0.07, hence a heel well under 2.
  poses.a = pose({ hdg: 10, heel: 10 });
  show(fleet, 16);
  const b = fleet.get('a')!;
  expect(b.hdg).toBeGreaterThan(350);
  expect(b.heel).toBeGreaterThan(0);
  expect(b.heel).toBeLessThan(2);
  expect(b.yawRate).toBe(1);
  show(fleet, 60_000);
  expect(b).toMatchObject({ hdg: 10, heel: 10, yawRate: 0 });
});

test('a fine boat has sail and sailor in place on its first picture, after a seek, and when the wind comes late', async () => {
  vi.stubGlobal('location', { search: '', hash: '#boatlod=high' });
  poses.a = pose();
  const fleet = await fleetOf('a');
  const sun = { uSunDir: { value: new Vector3(0, 1, 0) }, uSunColor: { value: new Color() } };
  Object.assign(fleet.view, { uniforms: sun });
  const sail = new Group();
  sail.name = 'sail';
  // The boat already built is only a box, so `retype` has to rebuild it from this template before
  // it has a sail node.
  fleet.templates.set('optimist', new Group().add(sail));
  await fleet.retype('a');
  const b = fleet.get('a')!;
  b.sailMat = new MeshStandardMaterial();
  const easterly = { twd: 90, mps: 5 };
  // Less than 0 is a boom to port and a sailor to starboard.
  const sides = () => [Math.sign(b.boom), Math.sign(b.hi!.helm!.position.x), b.hi!.cross!.active];

  // `show` passes no wind, so these steps call `update` themselves. Each gives one frame only, too
  // short to ease across: the right side at once means that sail and sailor were placed.
  fleet.update(0, FRAME_S, easterly, 0);
  expect(sides()).toEqual([-1, -1, false]);
  poses.a = pose({ hdg: 180 });
  fleet.update(60_000, FRAME_S, easterly, 1);
  expect(sides()).toEqual([1, 1, false]);
  fleet.update(60_016, FRAME_S, { twd: 270, mps: 5 }, 2);
  expect(sides()).toEqual([-1, -1, false]);
});

test('after a revised track a boat slides there, unless it is far', async () => {
  poses = { near: pose(), far: pose() };
  const fleet = await fleetOf('near', 'far');
  show(fleet, 0);
  // Has to be taken before `poses` changes, because it samples the tracks as they are at that
  // moment.
  const before = fleet.poses(0);
  poses = { near: pose({ x: 3 }), far: pose({ x: 30 }) };
  fleet.revised(before, 0);
  const places = () => ['near', 'far'].map((id) => fleet.get(id)!.root.position.x);
  show(fleet, 16);
  expect(places()[0]).toBeLessThan(0.1);
  expect(places()[1]).toBe(30);
  // The slide follows the wall clock and not the playhead: `t` moves 16 ms here while the clock
  // moves about 267.
  vi.advanceTimersByTime(250);
  show(fleet, 32);
  expect(places()[0]).toBeCloseTo(1.7, 0);
  vi.advanceTimersByTime(250);
  show(fleet, 48);
  expect(places()[0]).toBe(3);
});

test('a crew jolt shows its measured heel, and splashes once while playing near life speed', async () => {
  // Heeled 30 degrees for two seconds, then slapped upright at 100 degrees a second.
  const h = Float32Array.from({ length: 120 }, (_, k) => (k < 40 ? 30 : Math.max(-2, 30 - 5 * (k - 40))));
  // 120 samples 50 ms apart fill 0 to 6000 ms. The fall begins at sample 40, which is 2000 ms, and
  // reaches its floor of -2 at sample 47, 2350 ms.
  const jolt = {
    h,
    step: 50,
    w0: 0,
    w1: 6000,
    t0: 1000,
    t1: 4000,
    mid: 2000,
    c0: 1500,
    c1: 2500,
    src: 'file',
  };
  poses.a = pose({ heel: 4 });
  const fleet = await fleetOf('a');
  const burst = vi.fn();
  // Has to be there before `setJolts`, which works out splash events only when the fleet has a
  // splash.
  fleet.splash = { burst, update: () => {} } as unknown as Splash;
  fleet.setJolts(new Map([['a', [jolt as JumpRecord]]]));
  const play = (speed: number) => {
    show(fleet, 0);
    for (let t = 0; t < 6000; t += speed * 1000 * FRAME_S) show(fleet, t);
  };
  // A frame at speed 8 moves the playhead 133 ms, over the limit of 5 × 16.7 + 30 = 113 ms, so
  // nothing fires. At speed 1 it moves 16.7 ms.
  play(8);
  expect(burst).not.toHaveBeenCalled();
  play(1);
  expect(burst).toHaveBeenCalledTimes(1);
  show(fleet, 1500);
  // The track says 4, so a heel of 30 can only come from the jolt.
  expect(fleet.get('a')!.heel).toBeCloseTo(30);
});

test('hidden boats and those without a pose are not drawn and cannot be tapped', async () => {
  poses = { a: pose(), b: pose() };
  const fleet = await fleetOf('a', 'b', 'c');
  // `a` has a pose and is kept off by this set alone, while `c` has no pose. The set is read in
  // `update`, so it has to be filled before `show`.
  fleet.hidden = new Set(['a']);
  show(fleet, 0);
  expect([...fleet.boats.values()].map(({ root }) => root.visible)).toEqual([false, true, false]);
  expect(fleet.pickTargets().map(({ userData }) => userData.boatId)).toEqual(['b']);
});

test('a boat that changes its class is rebuilt in place, from the nearest model when its own is missing', async () => {
  const warn = vi.spyOn(console, 'warn').mockReturnValue();
  poses = { a: pose({ hdg: 77 }), b: pose() };
  const fleet = await fleetOf('a', 'b');
  show(fleet, 0);
  const old = fleet.get('a')!;
  const shared = vi.fn();
  // Clones of a template share its geometry, so releasing one boat must not dispose what the
  // others still draw.
  fleet.templates.get('optimist')!.traverse((node) => {
    if (node instanceof Mesh) node.geometry.addEventListener('dispose', shared);
  });
  vi.stubGlobal('fetch', async () => new Response('', { status: 404 }));
  old.info.model = 'ilca';
  expect(await fleet.retype('a')).toBe(true);
  expect(warn).toHaveBeenCalledWith('model', 'ilca', expect.anything());

  const rebuilt = fleet.get('a')!;
  expect(rebuilt).not.toBe(old);
  expect(rebuilt.hdg).toBe(77);
  expect([...fleet.boats.keys()]).toEqual(['a', 'b']);
  expect(old.root.parent).toBeNull();
  // A rebuilt boat keeps its place in the map, but its new label is appended before the old one
  // goes, so it comes last here.
  expect(labels.children).toEqual([fleet.get('b')!.label, rebuilt.label]);
  expect(shared).not.toHaveBeenCalled();
  expect(await fleet.retype('unknown')).toBe(false);
});

test('a boat whose model fails takes another boat’s, never a mark’s', () => {
  const [mark, keelboat] = [new Group(), new Group()];
  const templates = new Map([['buoy', mark]]);
  expect(templateFor('ilca', templates)).not.toBe(mark);
  templates.set('keelboat', keelboat);
  expect(templateFor('ilca', templates)).toBe(keelboat);
  expect(templateFor('buoy', templates)).toBe(mark);
});

test('a boat whose model comes late takes it then, and no other race loads it again', async () => {
  // Fakes the timeouts as well, so that the waits during loading pass without real time.
  vi.useFakeTimers();
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  // The node named `mast` gives a boat of this model a vane, which tells it from one that borrowed
  // the box.
  const model = { asset: { version: '2.0' }, scene: 0, scenes: [{ nodes: [0] }], nodes: [{ name: 'mast' }] };
  const busy = vi.fn(async () => new Response('', { status: 503 }));
  vi.stubGlobal('fetch', busy);
  const fleet = await fleetOf('a');
  // Without this `awaitModel` returns at once and the boat would keep its borrowed looks. It has
  // to be set before the boat is built.
  fleet.mends = true;
  const joining = fleet.addBoat(entry('late', 'keelboat'));
  await vi.advanceTimersByTimeAsync(10_000);
  expect(await joining).toMatchObject({ length: 2, vane: null });

  const ready = vi.fn(async () => new Response(JSON.stringify(model)));
  vi.stubGlobal('fetch', ready);
  await vi.advanceTimersByTimeAsync(30_000);
  // The mend puts a new record in the map, so the boat is fetched again at each try.
  await vi.waitFor(() => expect(fleet.get('late')!.vane).not.toBeNull());
  expect((await (await fleetOf('b')).addBoat(entry('next', 'keelboat'))).vane).not.toBeNull();
  expect(ready).toHaveBeenCalledTimes(1);
});

test('a boat that joins twice at a time is built once', async () => {
  const fleet = await fleetOf('a');
  // Both calls find no boat and start loading. `addBoat` looks again after the wait, so the later
  // one answers the boat that the earlier one built.
  const [first, second] = await Promise.all([fleet.addBoat(entry('new')), fleet.addBoat(entry('new'))]);
  expect(first).toBe(second);
  expect(labels.children).toHaveLength(2);
});
