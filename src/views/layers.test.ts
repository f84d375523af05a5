/*
 * Drives `Layers` frame by frame and reads the outcome back from its scene group: the names of the
 * visible children, the strokes' attributes and the grid's uniforms. `setUp` builds a small scene
 * with fake boats, course and page elements, and the `show` it returns runs one frame, as a tick
 * followed by a 3D update. State carries over from one `show` to the next within a test. North is
 * at -z here, so a wind from 0° blows towards +z.
 */
import { Mesh, OrthographicCamera, PerspectiveCamera, Scene, type ShaderMaterial, Vector3 } from 'three';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { Fleet, FleetBoat } from '#world/fleet/boats';
import type { View } from '#world/scene/scene';
import { makeUniforms } from '#world/scene/uniforms';
import { Layers, type LayersFrame } from './layers';
import type { Strokes } from './onwater/strokes';
import type { CourseExtras, CourseLine, ScenePoint } from './types';

const NORTH_WIND = { twd: 0, mps: 5 };
const MINE = { twd: 0, hdg: 45 };

let clock = 0;

beforeEach(() => {
  clock = 0;
  vi.spyOn(performance, 'now').mockImplementation(() => clock);
  vi.stubGlobal('document', { createElement: () => new FakeElement() });
});
afterEach(() => {
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
});

class FakeElement {
  textContent = '';
  className = '';
  parentElement: FakeElement | null = null;
  readonly children: FakeElement[] = [];
  append(child: FakeElement): void {
    child.parentElement = this;
    this.children.push(child);
  }
  remove(): void {
    // Without a parent the chain ends before the index is looked up, so a second `remove` does
    // nothing.
    this.parentElement?.children.splice(this.parentElement.children.indexOf(this), 1);
    this.parentElement = null;
  }
}

function boat(id: string, x: number, z: number, role = 'sailor', model = 'optimist') {
  return {
    info: { id, role, model },
    visible: true,
    root: { position: new Vector3(x, 0, z) },
    s: { sog: 2 },
    hdg: MINE.hdg,
    label: new FakeElement(),
  };
}

function setUp({ marks = [] as ScenePoint[], lines = [] as CourseLine[], boats = [boat('me', 0, 0)] } = {}) {
  const scene = new Scene();
  const water = new Mesh();
  water.name = 'water';
  scene.add(water);
  const byId = new Map(boats.map((b) => [b.info.id, b as unknown as FleetBoat]));
  const fleet = { boats: byId, get: (id: string) => byId.get(id) } as unknown as Fleet;
  const extras: CourseExtras = {
    hasCourse: marks.length + lines.length > 0,
    course: { marks: marks as object[], lines },
    at: (place) => (Number.isNaN((place as ScenePoint)[0]) ? null : (place as ScenePoint)),
    countdown: false,
  };
  const layers = new Layers({ view: { scene, uniforms: makeUniforms() } as unknown as View, fleet, extras });
  const camera = new PerspectiveCamera(60, 1, 0.1, 1000);
  camera.position.set(0, 20, 0);
  // Nothing renders here, so the matrix that holds the camera's position has to be updated by
  // hand.
  camera.updateMatrixWorld();
  // Runs one frame. With `map` the second step gets an orthographic camera and the metres per px;
  // without it `mpp` is undefined, which stands for the 3D picture.
  const show = (frame: Partial<LayersFrame> = {}, map?: { mpp: number }) => {
    layers.tick({ t: 0, dt: 0.1, playing: true, wind: NORTH_WIND, myId: 'me', camera, ...frame });
    const mapCamera = new OrthographicCamera();
    mapCamera.position.set(0, 1000, 0);
    mapCamera.updateMatrixWorld();
    layers.update3d(map ? mapCamera : camera, 1000, 800, map?.mpp);
    return {
      names: layers.group.children.filter(({ visible }) => visible).map(({ name }) => name),
      strokes: strokesOf(layers),
    };
  };
  return { layers, extras, camera, show, boats, byId, scene };
}

/** Lines by their ends and rings by their middle and radius, in whole metres. */
function strokesOf({ group }: Layers) {
  const mesh = group.getObjectByName('layer-ribbons') as Strokes;
  const place = mesh.geometry.getAttribute('strokePlace');
  const radius = mesh.geometry.getAttribute('strokeRadius');
  return Array.from({ length: mesh.drawn }, (_, i) => {
    // Adding 0 turns the -0 that rounding can give into 0, as `toEqual` tells the two apart.
    const ends = [place.getX(i), place.getY(i), place.getZ(i), place.getW(i)].map(
      (metres) => Math.round(metres) + 0,
    );
    return radius.getX(i) > 0 ? { ring: ends.slice(0, 2), radius: radius.getX(i) } : { line: ends };
  });
}

function grid({ group }: Layers) {
  const { uniforms } = (group.getObjectByName('layer-grid') as Mesh<never, ShaderMaterial>).material;
  return {
    spacing: uniforms.uSpacing!.value as number,
    origin: uniforms.uOrigin!.value.toArray() as number[],
    toWind: uniforms.uToWind!.value.toArray() as number[],
  };
}

test('unless the viewer chose, no layers show without a course, and with a gun alone the grid', () => {
  const { layers, show } = setUp();
  expect(show().names).toEqual([]);
  // 0 is falsy but a valid time, so it has to count as a gun.
  layers.gunMs = 0;
  expect(show().names).toEqual(['layer-grid']);
  expect(show({ wind: null }).names).toEqual([]);
});

test('my leg picks the laylines’ mark, and marks without a place are left out', () => {
  const { layers, show, boats } = setUp({
    marks: [
      [0, 100],
      [Number.NaN, 0],
      [0, -200],
    ],
  });
  // A layline is 800 m long, here 45° off the wind: 566 m each way, so from z = -200 it ends at z
  // = 366. Heading 45 with the wind at 0 is upwind, hence the northern mark.
  const reach = Math.round(800 * Math.SQRT1_2);
  layers.setStored('lay');
  expect(show().strokes).toEqual([
    { line: [0, -200, reach, reach - 200] },
    { line: [0, -200, -reach, reach - 200] },
  ]);
  // Heading 180 runs before the wind, so the southern mark is picked, and the line leaves it at
  // 30°: 800 × sin 30° = 400 m aside and 693 m to windward, to z = -593.
  boats[0]!.hdg = 180;
  expect(show().strokes[0]).toEqual({ line: [0, 100, -400, 100 - Math.round(800 * Math.cos(Math.PI / 6))] });

  layers.layFrom = () => ({ kind: 'up', x: 7, z: 8 });
  layers.twaUp = 90;
  expect(show().strokes[0]).toEqual({ line: [7, 8, 807, 8] });
});

test('zones fit the most common class, but stay visible from far away', () => {
  const ilcas = ['a', 'b'].map((id) => boat(id, 0, 0, 'sailor', 'ilca'));
  const { layers, show } = setUp({
    marks: [[0, -30]],
    boats: [boat('me', 0, 0), ...ilcas, boat('coach', 0, 0, 'coach', 'motorboat')],
  });
  layers.setStored('zone');
  // Two ilcas outnumber the single optimist and the single motorboat, so theirs is the radius.
  expect(show().strokes).toEqual([{ ring: [0, -30], radius: expect.closeTo(12.6) }]);
  // At 2 metres a px 12.6 m would be about 6 px; the radius grows to 28 m, which is 14 px.
  expect(show({}, { mpp: 2 }).strokes).toEqual([{ ring: [0, -30], radius: 28 }]);
});

test('the start line goes on beyond its ends, and its label counts down', () => {
  const { layers, show, extras } = setUp({
    lines: [
      { kind: 'start', a: [-20, 0], b: [20, 0] },
      { kind: 'start', a: [0, 0], b: [4, 0] },
      { kind: 'finish', a: [0, 0], b: [50, 0] },
    ],
  });
  show();
  expect(extras.countdown).toBe(false);
  layers.setStored('line');
  // The 40 m line goes on 160 m past either end, 20 + 160 = 180; the 4 m start line and the finish
  // get none.
  expect(show().strokes).toEqual([{ line: [-20, 0, -180, 0] }, { line: [20, 0, 180, 0] }]);
  expect(extras.countdown).toBe(true);
});

test('extra lines are drawn whatever is chosen', () => {
  const { layers, show } = setUp();
  layers.setStored('');
  layers.extraLines = [
    {
      pts: [
        [0, 0],
        [3, 0],
        [3, 4],
      ],
      hex: '#fff',
      alpha: 1,
      w: 2,
      closed: true,
    },
  ];
  // The stroke that closes the shape comes first, from the last point to the first.
  expect(show().strokes).toEqual([{ line: [3, 4, 0, 0] }, { line: [0, 0, 3, 0] }, { line: [3, 0, 3, 4] }]);
});

test('the rungs stay where they are while boats sail and the wind turns', () => {
  const { layers, show, boats } = setUp();
  layers.setStored('grid');
  show();
  boats[0]!.root.position.x = 90;
  show({ wind: { twd: 90, mps: 5 }, dt: 3 });
  expect(grid(layers).origin).toEqual([0, 0]);
  // `toWind` is an x, z pair with north at -z, so z is negated to get a bearing. A wind turned by
  // 90° has moved the axis only some 9° after a `dt` of 3.
  expect(Math.round((Math.atan2(grid(layers).toWind[0]!, -grid(layers).toWind[1]!) * 180) / Math.PI)).toBe(9);
  show({ gridAxis: { twd: 90, x: 5, z: 6 } });
  expect(grid(layers)).toMatchObject({ origin: [5, 6], toWind: [1, expect.closeTo(0)] });
  const spacings = [0.5, 1, 12, 100].map((mpp) => {
    show({}, { mpp });
    return grid(layers).spacing;
  });
  // 12 and 100 metres a px give the same 500: the spacing stops growing.
  expect(spacings).toEqual([25, 50, 500, 500]);
});

test('streaks drift while the replay plays, and the map has none', () => {
  const { layers, show } = setUp();
  const streaks = layers.group.getObjectByName('layer-streaks') as Mesh<never, ShaderMaterial>;
  const drift = () => streaks.material.uniforms.uDrift!.value.y as number;
  layers.setStored('wind');
  expect(show({ dt: 1 }).names).toEqual(['layer-streaks']);
  // A `dt` of 1 in a wind of 5 m/s gives 5 × 0.55 = 2.75.
  expect(drift()).toBeCloseTo(2.75);
  show({ dt: 1, playing: false });
  expect(drift()).toBeCloseTo(2.75);
  expect(show({}, { mpp: 1 }).names).toEqual([]);
});

test('labels tell the gap among those who race, and nothing once it is off', () => {
  const { layers, show, boats, byId } = setUp({
    marks: [[0, 0]],
    boats: [boat('me', 0, 0), boat('ahead', 0, -12), boat('training', 0, -50)],
  });
  const textsOf = () => boats.map(({ label }) => label.children.map(({ textContent }) => textContent).join());
  const later = () => {
    clock += 300;
    show();
    return textsOf();
  };
  layers.setStored('gap');
  // Progress counts against the north wind, so the boat at z = -50 leads; the one in between has
  // no text.
  expect(later()).toEqual(['50 m behind', '', 'leader']);
  // From here on only the boats with a race in their timelines are compared, which drops
  // `training` although it is furthest ahead.
  const race = [{ t0_ms: 0, t1_ms: 1, kind: 'race' }];
  layers.activity = { timelines: { me: race, ahead: race } } as unknown as Layers['activity'];
  expect(later()).toEqual(['12 m behind', 'leader', '']);
  // Passes `ahead`, which lies at z = -12, by 8 m.
  boats[0]!.root.position.z = -20;
  expect(later()).toEqual(['leader +8 m', '', '']);

  // A boat that changes its class gets a new label.
  boats[0] = boat('me', 0, -20);
  byId.set('me', boats[0] as unknown as FleetBoat);
  expect(later()).toEqual(['leader +8 m', '', '']);
  layers.setStored('');
  expect(later()).toEqual(['', '', '']);
});

test('disposing leaves nothing in the scene', () => {
  const { layers, scene } = setUp();
  layers.dispose();
  expect(scene.children.map(({ name }) => name)).toEqual(['water']);
});
