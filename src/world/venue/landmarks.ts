/*
 * Builds a venue's town with detailed models for its landmarks. The pack's records are first split
 * between the town and the landmarks that claim them; then each landmark gets its hero and, from
 * its claimed records, plain blocks. Both go into one batched mesh, which picks between them by
 * camera distance just before it is drawn. The list of built landmarks is shared: the batch writes
 * the present choice into it and lodState reads it. Questions about blocked ground and castles are
 * put to the town and the landmarks together.
 */
import {
  BatchedMesh,
  BufferAttribute,
  type BufferGeometry,
  type Camera,
  Color,
  Group,
  MeshLambertMaterial,
  type OrthographicCamera,
  Vector3,
} from 'three';
import type { Projector } from '#base/geo';
import { hypot } from '#base/numbers';
import {
  type BuildingSet,
  type BuildingStats,
  buildingSteps,
  type GroundHeight,
  KEEP_CLEAR,
  type PlainBuildings,
  type WaterTest,
} from './buildings';
import { type HeroMesh, heroGeometry, splitPack } from './files/decode';
import type { LandmarkEntry, LandmarksFile, VenuePack } from './files/format';
import { fillShade } from './fill';
import { around, someCell } from './shapes/cells';
import { runNow, type Steps } from './slices';

/** A label's place over a landmark, scene metres. */
export interface HeroLabel {
  id: string;
  name: string;
  x: number;
  y: number;
  z: number;
}

/**
 * The optional counts are missing when no landmark was built, as the town's own stats are then
 * passed on unchanged.
 */
interface LandmarkStats extends BuildingStats {
  landmarks?: number;
  heroesAllowed?: number;
  heroTris?: number;
  blockTris?: number;
}

export interface LandmarkSet extends BuildingSet<LandmarkStats> {
  landmarks: HeroLabel[];
  /** Which landmarks show their hero model now. */
  lodState?(): { id: string; hero: boolean }[];
}

/** A phone's triangle budget for heroes. */
const LITE_HERO_TRIS = 30000;
/** A hero that shows stays until the camera is this much farther than its own distance. */
const HYSTERESIS = 1.1;
/**
 * Metres. Hero ground is marked in whole squares of this size, so a spot just beside a model can
 * count as covered.
 */
const HERO_CELL = 8;

/** A prominent building: its recognisable model, and the plain blocks that stand in for it far away. */
interface Landmark {
  entry: LandmarkEntry;
  hero: HeroMesh;
  /**
   * Null when the landmark claims no building; nothing then stands in for a hidden hero.
   */
  blocks: PlainBuildings | null;
  /**
   * Settled before the batch is made and fixed from then on, while showsHero follows the camera.
   */
  mayShowHero: boolean;
  showsHero: boolean;
}

/** A venue's buildings with the models of its landmarks. */
export function buildWithLandmarks(
  pack: VenuePack,
  lm: LandmarksFile | null,
  proj: Projector,
  isWater: WaterTest | null,
  landY: number,
  ground: GroundHeight | null,
  maxTris: number,
  lite: boolean,
): LandmarkSet {
  return runNow(landmarkSteps(pack, lm, proj, isWater, landY, ground, maxTris, lite));
}

export function* landmarkSteps(
  pack: VenuePack,
  lm: LandmarksFile | null,
  proj: Projector,
  isWater: WaterTest | null,
  landY: number,
  ground: GroundHeight | null,
  maxTris: number,
  lite: boolean,
): Steps<LandmarkSet> {
  if (!lm) {
    return { ...(yield* buildingSteps(pack, proj, isWater, landY, ground, maxTris)), landmarks: [] };
  }
  const { main, per } = splitPack(pack, lm);
  yield;
  // The triangle limit holds for the town alone; the landmarks' blocks below are built without
  // one.
  const plain = yield* buildingSteps(main, proj, isWater, landY, ground, maxTris);
  const palette = lm.palette.map((colour) => new Color(colour));
  const built: Landmark[] = [];
  for (const [i, entry] of lm.landmarks.entries()) {
    try {
      const hero = heroGeometry(entry, lm, proj, landY, palette);
      yield;
      // Only the list of records is exchanged. A record names its group and the like by index, so
      // the pack's tables must come along whole.
      const claimed = { ...pack, b: per[i]! };
      const blocks = claimed.b.length ? yield* buildingSteps(claimed, proj, isWater, landY, ground) : null;
      built.push({ entry, hero, blocks, mayShowHero: !lite, showsHero: !lite });
    } catch (error) {
      console.warn(`landmark ${entry.id}`, error);
    }
  }
  const group = new Group();
  group.name = 'buildings+landmarks';
  group.add(plain.mesh);
  if (!built.length) return { ...plain, mesh: group, landmarks: [] };

  // Has to come before batch, which takes its first visibility from showsHero, and before joined,
  // which counts only allowed heroes as covered ground.
  if (lite) spendBudget(built);
  group.add(batch(built));
  yield;
  return joined(plain, built, group);
}

/** Lets the heroes nearest the fleet show, as far as the triangles last. */
function spendBudget(built: Landmark[]): void {
  const distance = ({ hero }: Landmark) => Math.hypot(hero.x, hero.z);
  let left = LITE_HERO_TRIS;
  // Sorts a copy, because labels and lodState report the landmarks in the file's order. Distance
  // is taken from the scene's origin.
  for (const landmark of [...built].sort((a, b) => distance(a) - distance(b))) {
    // Passes over a model that is too big instead of stopping, so a smaller one farther out may
    // still use what is left.
    if (landmark.entry.tris > left) continue;
    left -= landmark.entry.tris;
    landmark.mayShowHero = true;
    landmark.showsHero = true;
  }
}

/** One mesh with each landmark's detailed model and its plain blocks; only one of the two is shown. */
function batch(built: Landmark[]): BatchedMesh {
  const shapes = built.map(({ hero, blocks }) => ({
    hero: hero.geo,
    blocks: blocks?.stats.triangles ? indexed(blocks.mesh.geometry) : null,
  }));
  // A batched mesh gets its room for vertices and indices when it is made, so both are summed over
  // all shapes first. Two instances per landmark is the upper limit, reached when each has blocks.
  const all = shapes.flatMap(({ hero, blocks }) => (blocks ? [hero, blocks] : [hero]));
  const vertices = all.reduce((sum, { attributes }) => sum + attributes.position!.count, 0);
  const indices = all.reduce((sum, { index }) => sum + index!.count, 0);
  const material = new MeshLambertMaterial({ vertexColors: true });
  const mesh = fillShade(new BatchedMesh(2 * built.length, vertices, indices, material));
  mesh.name = 'landmarks';
  mesh.sortObjects = false;

  const instances = shapes.map(({ hero, blocks }) => ({
    hero: addInstance(mesh, hero),
    blocks: blocks && addInstance(mesh, blocks),
  }));
  // The one place where visibility changes, which keeps showsHero in step with what the batch
  // draws.
  const show = (i: number, isHero: boolean) => {
    const { hero, blocks } = instances[i]!;
    built[i]!.showsHero = isHero;
    mesh.setVisibleAt(hero, isHero);
    if (blocks !== null) mesh.setVisibleAt(blocks, !isHero);
  };
  built.forEach(({ showsHero }, i) => {
    show(i, showsHero);
  });

  // Taken after fillShade has put its own handler on the mesh, so that calling it runs both the
  // fill light and the batch's own preparation.
  const drawBatch = mesh.onBeforeRender;
  mesh.onBeforeRender = (renderer, scene, camera, geometry, paint, part) => {
    scratchEye.setFromMatrixPosition(camera.matrixWorld);
    for (let i = 0; i < built.length; i++) {
      const isHero = heroShows(built[i]!, camera);
      if (isHero !== built[i]!.showsHero) show(i, isHero);
    }
    // Comes last because the batch gathers its visible instances in here; a switch made afterwards
    // would show a frame late.
    drawBatch.call(mesh, renderer, scene, camera, geometry, paint, part);
  };
  return mesh;
}

/**
 * Reused for each draw to spare an allocation. The handler above must set it before heroShows
 * reads it.
 */
const scratchEye = new Vector3();

function heroShows({ hero, entry, mayShowHero, showsHero }: Landmark, camera: Camera): boolean {
  if (!mayShowHero) return false;
  // On the map everything is seen from afar, whatever its scale.
  if ((camera as Partial<OrthographicCamera>).isOrthographicCamera) return true;
  // Measured to half the label's height, roughly the middle of the model rather than its foot.
  const distance = hypot(scratchEye.x - hero.x, scratchEye.y - hero.y / 2, scratchEye.z - hero.z);
  // With a lod of 1000, a hidden hero appears below 1000 m and a shown one stays until about 1100
  // m.
  return distance < entry.lod * (showsHero ? HYSTERESIS : 1);
}

function addInstance(mesh: BatchedMesh, geometry: BufferGeometry): number {
  const instance = mesh.addInstance(mesh.addGeometry(geometry));
  // The batch has copied the data by now, so the source geometry can be let go.
  geometry.dispose();
  return instance;
}

/** A batch takes either indexed shapes or plain ones, and the heroes are indexed. */
function indexed(geometry: BufferGeometry): BufferGeometry {
  const { count } = geometry.attributes.position!;
  // The index just counts up, 0, 1, 2 and so on, and 16 bits cannot number a vertex beyond 65535.
  const index = count > 65535 ? new Uint32Array(count) : new Uint16Array(count);
  return geometry.setIndex(
    new BufferAttribute(
      index.map((_, i) => i),
      1,
    ),
  );
}

function joined(plain: PlainBuildings, built: Landmark[], mesh: Group): LandmarkSet {
  const blocks = built.flatMap((landmark) => landmark.blocks ?? []);
  const onHero = heroGround(built);
  const sum = (numbers: number[]) => numbers.reduce((total, number) => total + number, 0);
  return {
    mesh,
    stats: {
      ...plain.stats,
      buildings: plain.stats.buildings + sum(blocks.map(({ stats }) => stats.buildings)),
      landmarks: built.length,
      heroesAllowed: built.filter(({ mayShowHero }) => mayShowHero).length,
      heroTris: sum(built.map(({ entry }) => entry.tris)),
      blockTris: sum(blocks.map(({ stats }) => stats.triangles)),
    },
    footprints: [...plain.footprints, ...blocks.flatMap(({ footprints }) => footprints)],
    // Does not depend on the camera: hidden blocks and allowed heroes both keep their ground, so
    // the answer stays the same when a model switches.
    blocked: (x, z, pad = KEEP_CLEAR) =>
      plain.blocked(x, z, pad) || onHero(x, z, pad) || blocks.some((set) => set.blocked(x, z, pad)),
    castleNear: (x, z, r) => plain.castleNear(x, z, r) || blocks.some((set) => set.castleNear(x, z, r)),
    landmarks: built.map(({ entry, hero }) => ({
      id: entry.id,
      name: entry.name,
      x: hero.x,
      y: hero.y,
      z: hero.z,
    })),
    lodState: () => built.map(({ entry, showsHero }) => ({ id: entry.id, hero: showsHero })),
  };
}

/** The ground that heroes cover, terraces and piers included. */
function heroGround(built: Landmark[]): (x: number, z: number, pad: number) => boolean {
  const covered = new Set<number>();
  for (const { hero, mayShowHero } of built) {
    // A hero that may never show covers nothing; its blocks answer for the ground themselves.
    if (!mayShowHero) continue;
    const { pos, idx } = hero;
    for (let i = 0; i + 2 < idx.length; i += 3) {
      const [a, b, c] = [idx[i]! * 3, idx[i + 1]! * 3, idx[i + 2]! * 3];
      // Takes the triangle's bounding box on the ground, which may be more than the triangle:
      // corners at (0, 0), (10, 0) and (0, 10) count as the full 10 by 10 square.
      const x0 = Math.min(pos[a]!, pos[b]!, pos[c]!);
      const x1 = Math.max(pos[a]!, pos[b]!, pos[c]!);
      const z0 = Math.min(pos[a + 2]!, pos[b + 2]!, pos[c + 2]!);
      const z1 = Math.max(pos[a + 2]!, pos[b + 2]!, pos[c + 2]!);
      someCell([x0, z0, x1, z1], HERO_CELL, (cell) => {
        covered.add(cell);
        // False keeps the walk going, so that each cell of the box is marked and not just the
        // first.
        return false;
      });
    }
  }
  return (x, z, pad) => someCell(around(x, z, pad), HERO_CELL, (cell) => covered.has(cell));
}
