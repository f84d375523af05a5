import { Mesh, PerspectiveCamera, Scene, Vector3 } from 'three';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { ApiError } from '#session/api';
import type { Manoeuvre } from '#session/manoeuvres';
import type { Pose } from '#session/types';
import type { View } from '#world/scene/scene';
import { makeUniforms } from '#world/scene/uniforms';
import { Extras, type ExtrasOptions } from './extras';

const START = 1_000_000;
const GUN = START + 600_000;
const SIZE = 800;

/**
 * Has just the fields that the tests read or that a label needs to be placed, so no real page is
 * required.
 */
class FakeLabel {
  textContent = '';
  hidden = false;
  style = { transform: '' };
}

beforeEach(() => {
  // The tag asked for makes no difference: whatever is created is a label.
  vi.stubGlobal('document', { createElement: () => new FakeLabel() });
});
afterEach(() => vi.unstubAllGlobals());

/** My boat at the origin, seen from above its south side. */
function setUp({ distance = 60, manoeuvres = [] as Manoeuvre[] } = {}) {
  const labels: FakeLabel[] = [];
  const scene = new Scene();
  const water = new Mesh();
  water.name = 'water';
  scene.add(water);
  const boat = (id: string, x: number) => ({
    info: { id },
    visible: true,
    length: 2.3,
    root: { position: new Vector3(x, 0, 0) },
    labelOpacity: 0,
  });
  const boats = new Map([boat('me', 0), boat('pin', 30)].map((b) => [b.info.id, b]));
  // Empty at first, so no boat has a sampled pose until a test puts one here, even though both
  // boats stand in the fleet.
  const poses: Record<string, Pick<Pose, 'x' | 'z'>> = {};
  const tails = {
    per: new Map([['me', { mesh: { visible: true }, drawA: 0 }]]),
    group: { visible: true },
    t0: START,
    mode: '10',
    meaning: 'man',
    span: null,
  };
  // The projection is kept trivial: longitude becomes x and latitude becomes −z, so lat 5, lon 5
  // lies at [5, −5].
  const extras = new Extras({
    view: { scene, uniforms: makeUniforms(), swellAt: () => 0 } as unknown as View,
    fleet: { boats, get: (id: string) => boats.get(id), _obs: [], hits: [], showLabels: true },
    tracks: { sample: (id: string) => poses[id] ?? null },
    proj: { toXZ: (lat: number, lon: number) => [lon, -lat] },
    labelsEl: { append: (label: FakeLabel) => labels.push(label) },
    manoeuvres: { of: () => manoeuvres },
    tails,
  } as unknown as ExtrasOptions);
  extras.myId = 'me';
  const camera = new PerspectiveCamera(60, 1, 0.1, 10_000);
  // 0.8 and 0.6 form a right triangle with 1, so the camera is exactly `distance` from the origin:
  // for 60, it is 48 up and 36 to the side.
  camera.position.set(0, distance * 0.8, distance * 0.6);
  camera.lookAt(0, 0, 0);
  // Nothing is rendered here, and rendering is what would normally bring the camera's matrices up
  // to date for projecting.
  camera.updateMatrixWorld();
  const show = (t: number, mapMode = false) => {
    extras.update(t, camera, SIZE, SIZE, mapMode);
    return labels.filter(({ hidden }) => !hidden).map(({ textContent }) => textContent);
  };
  return { extras, scene, boats, poses, tails, show };
}

/**
 * Paths that are not listed fail with a 404, so a test names only the parts of a course that
 * exist.
 */
const answering = (answers: Record<string, unknown>) => ({
  json: <Answer>(path: string) =>
    path in answers ? Promise.resolve(answers[path] as Answer) : Promise.reject(new ApiError(path, 404)),
});

function tack(t: number, more: Partial<Manoeuvre> = {}): Manoeuvre {
  return { t, x: 10, z: -10, kind: 'tack', lossM: 3, ...more };
}

/** Records what would be drawn. */
function fakeMap() {
  const texts: string[] = [];
  const radii: number[] = [];
  // Assigned properties land on the target and can be read back; any other name reads as a
  // function that does nothing.
  const g = new Proxy({} as Record<string, unknown>, {
    get: (set, name: string) => {
      if (name === 'fillText') return (text: string) => texts.push(text);
      if (name === 'arc') return (_x: number, _y: number, radius: number) => radii.push(radius);
      return set[name] ?? (() => {});
    },
  }) as unknown as CanvasRenderingContext2D;
  return { g, texts, radii };
}

test('the course is what can be read of it; made-up gates do not count', async () => {
  const { extras } = setUp();
  // Every read fails here, yet loading resolves and leaves no course.
  await extras.loadCourse(answering({}));
  expect(extras.hasCourse).toBe(false);

  const end = (lat: number) => ({ lat, lon: 0 });
  const gates = { start: { a: end(1), b: end(2) }, finish: { a: end(3), b: end(4) } };
  // Lies at other latitudes than the gates, so the coordinates below tell which source a line came
  // from.
  const line = { aLat: 5, aLon: 0, bLat: 6, bLon: 0 };
  const kinds = async (implicit: boolean) => {
    const { lines } = await extras.loadCourse(
      answering({ '/gates': { gates, implicit }, '/race-line': { line } }),
    );
    return lines.map(({ kind, a }) => `${kind} ${extras.at(a, 0)}`);
  };
  expect(await kinds(false)).toEqual(['start 0,-1', 'finish 0,-3']);
  // With implicit gates the race line supplies the start, and the finish is gone as well.
  expect(await kinds(true)).toEqual(['start 0,-5']);
});

test('a mark goes with its boat, lies where it was dropped without it, or is left out', async () => {
  const { extras, poses, show } = setUp();
  const marks = [
    { name: 'Dropped', lat: 5, lon: 5, kind: 'buoy', boat_id: 'pin' },
    { name: 'Nowhere', kind: 'buoy', boat_id: 'gone' },
  ];
  await extras.loadCourse(answering({ '/course': { course: { marks } } }));
  const [dropped, nowhere] = extras.course.marks;
  // The fleet has this boat at x = 30, but without a pose the mark keeps to its own coordinates.
  expect(extras.at(dropped!, START)).toEqual([5, -5]);
  // It has neither coordinates nor a boat that could be found.
  expect(extras.at(nowhere!, START)).toBeNull();
  expect(show(START)).toEqual(['Dropped']);
  // The pose counts at once, without loading the course again.
  poses.pin = { x: 30, z: 0 };
  expect(extras.at(dropped!, START)).toEqual([30, 0]);
});

test('a boat that is a mark is not named twice', async () => {
  const { extras, boats, show } = setUp();
  const marks = [{ name: 'Pin', lat: 0, lon: 30, kind: 'buoy', boat_id: 'pin' }];
  await extras.loadCourse(answering({ '/course': { course: { marks } } }));
  expect(show(START)).toEqual(['Pin']);
  // The boat's own name is now on display, so the mark's label gives way.
  boats.get('pin')!.labelOpacity = 1;
  expect(show(START)).toEqual([]);
});

test('the start line counts down only when asked to; else it says "start", and nothing on the map', async () => {
  const { extras, show } = setUp();
  extras.gunMs = GUN;
  const line = { aLat: 0, aLon: -10, bLat: 0, bLon: 10 };
  await extras.loadCourse(answering({ '/race-line': { line } }));
  const onMap = () => {
    const { g, texts } = fakeMap();
    // `Number` passes x and z through unchanged as map coordinates.
    extras.draw2d(g, Number, Number, 1, GUN - 151_000);
    return texts;
  };
  expect([show(GUN - 151_000), onMap()]).toEqual([['start'], []]);
  extras.countdown = true;
  // 151 seconds before the gun are 2:31.
  expect([show(GUN - 151_000), onMap()]).toEqual([['start 2:31'], ['start 2:31']]);
});

test('on the map nothing covers the countdown', async () => {
  // The tack lies on the middle of the start line, right where a flag would be in the way.
  const { extras } = setUp({ manoeuvres: [tack(GUN - 200_000, { x: 0, z: 0 })] });
  extras.gunMs = GUN;
  extras.countdown = extras.showMarkers = extras.showRings = true;
  const line = { aLat: 0, aLon: -10, bLat: 0, bLon: 10 };
  await extras.loadCourse(answering({ '/race-line': { line } }));
  const { g, texts } = fakeMap();
  extras.draw2d(g, Number, Number, 1, GUN - 151_000);
  // Texts are recorded in the order they are drawn: the countdown comes first, and the flag adds
  // none.
  expect(texts).toEqual(['start 2:31', '100 m', '50 m']);
});

test('rings are labelled as far as the camera sees them, and small ones are left off the map', () => {
  for (const [distance, expected] of [
    [20, ['25 m']],
    [200, ['25 m', '50 m', '100 m']],
  ] as const) {
    const { extras, show } = setUp({ distance });
    extras.showRings = true;
    expect(show(START)).toEqual(expected);
    const { g, texts, radii } = fakeMap();
    extras.draw2d(g, Number, Number, 10, START);
    // At 10 m to the pixel the 100 m ring has a radius of 10 px; those of 50 and 25 m would have 5
    // and 2.5. The camera's distance has no say on the map.
    expect([texts, radii]).toEqual([['100 m'], [10]]);
  }
});

test('flags stand on the newest 40 tacks and gybes of the drawn track', () => {
  const tacks = Array.from({ length: 45 }, (_, i) => tack(START + i * 10_000));
  const turn = tack(START + 445_000, { kind: 'turn' });
  // At 500 s the turn is past but is neither tack nor gybe, and the last tack is still to come.
  const { extras, tails } = setUp({ manoeuvres: [...tacks, turn, tack(START + 900_000)] });
  const shown = () => extras.markerList(START + 500_000).map(({ t }) => (t - START) / 10_000);
  expect(shown()).toEqual([]);
  extras.showMarkers = true;
  // Of the 45 tacks the five oldest are dropped, which leaves numbers 5 to 44.
  expect(shown()).toEqual(Array.from({ length: 40 }, (_, i) => i + 5));
  // In seconds after `t0`: only the tacks at 430 and 440 s are still on the drawn track.
  tails.per.get('me')!.drawA = 425;
  expect(shown()).toEqual([43, 44]);
  // The map's list does not go by `drawA`, which would leave three: here the tacks from 400 to 440
  // s count, and the one at 900 s.
  expect(extras.markerList2d(START + 1_000_000)).toHaveLength(6);
  tails.mode = '0';
  expect(extras.markerList2d(START + 1_000_000)).toEqual([]);
});

test('a flag waits until the boat has left the place; the map hides it all', () => {
  const { extras, boats, scene, show } = setUp({ manoeuvres: [tack(START)] });
  extras.showMarkers = true;
  const me = boats.get('me')!.root.position;
  // Exactly where the tack was made, so the flag is held back; ten units further on it appears
  // with its loss.
  me.set(10, 0, -10);
  expect(show(START + 1000)).toEqual([]);
  me.set(20, 0, -10);
  expect(show(START + 5000)).toEqual(['−3 m']);
  expect(show(START + 5000, true)).toEqual([]);
  // The whole group is switched off in map mode, not just the labels.
  expect(scene.getObjectByName('extras')!.visible).toBe(false);
});
