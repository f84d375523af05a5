import { Box3, Group, Mesh, MeshStandardMaterial, type Object3D, Vector3 } from 'three';
import { expect, test } from 'vitest';
import { assembleOptimist } from './boat';
import { makeOptimist, makeOptimistMid, poseOptimist, poseOptimistMid } from './optimist';
import { boomEnds, distSeg } from './sailor/clearance';
import { newDynamics, stepDynamics } from './sailor/dynamics';
import type { OptimistHandle, OptimistOptions } from './types';

const sailMat = new MeshStandardMaterial();
const DT = 1 / 60;

/**
 * The least a builder accepts: a node named `sail`, whose position gives the pivot, and a `hull`
 * mesh that must stay behind in the model. Each call makes a new one, so no test sees another's
 * changes.
 */
function template(): Group {
  const model = new Group();
  const sail = new Group();
  sail.name = 'sail';
  sail.position.set(0, 0.225, 0.65);
  const hull = new Mesh();
  hull.name = 'hull';
  model.add(sail, hull);
  return model;
}

function build(options: OptimistOptions = {}): OptimistHandle {
  return makeOptimist(template(), { sailMat, ...options });
}

function meshesOf(thing: Object3D): Mesh[] {
  const meshes: Mesh[] = [];
  thing.traverse((node) => {
    if (node instanceof Mesh) meshes.push(node);
  });
  return meshes;
}

test('boats share all but their cloth, and colours share a material however they are written', () => {
  const [one, two] = [build({ hull: 0xff0000, number: '12b' }), build({ hull: 'red', number: 'b12' })];
  const [first, second] = [meshesOf(one.group), meshesOf(two.group)];
  // Pairs meshes by index, which works only while both boats list their parts in the same order.
  // Geometry is compared by identity, so an equal copy would count as unshared.
  const own = first.filter((mesh, i) => mesh.geometry !== second[i]!.geometry);
  expect(own).toEqual([one.sail]);
  expect(one.hullMat).toBe(two.hullMat);
  expect(build({ hull: 0x00ff00 }).hullMat).not.toBe(one.hullMat);
  expect([one.number, two.number]).toEqual([12, 1]);
});

test('the model lends its pivot and keeps its parts; without one there is no boat', () => {
  const model = template();
  const boat = makeOptimist(model, { sailMat });
  expect(boat.group.getObjectByName('hull')).toBeUndefined();
  expect(model.getObjectByName('hull')).toBeDefined();
  expect(() => makeOptimist(new Group(), { sailMat })).toThrow(/sail/);
});

test.each([
  { name: 'full', lite: false },
  { name: 'light', lite: true },
])('a $name boat is drawn in few calls that look like all its parts', ({ lite }) => {
  // The same boat twice, as drawn and as loose parts. Both go through identical steps, so any
  // difference in their bounds comes from the merging.
  const boats = [build({ lite }), assembleOptimist(template(), { sailMat, lite })];
  expect(meshesOf(boats[0]!.group).length).toBeLessThanOrEqual(12);
  // The second boom angle carries on from the first pose, so the sailor has changed sides by the
  // second comparison.
  for (const boom of [0.6, -0.6]) {
    const [drawn, parts] = boats.map((boat) => {
      for (let t = 0; t < 3; t += DT) poseOptimist(boat, boom, 0.1, 0.7, t, { dt: DT });
      boat.group.updateMatrixWorld(true);
      // The `true` measures each vertex rather than transformed bounding boxes, which would come
      // out too loose for a tolerance of 1e-5.
      return [boat.helm!, boat.inside].map((part) => new Box3().setFromObject(part, true));
    });
    drawn!.forEach((box, i) => {
      expect(box.min.distanceTo(parts![i]!.min)).toBeLessThan(1e-5);
      expect(box.max.distanceTo(parts![i]!.max)).toBeLessThan(1e-5);
    });
  }
});

test('a light boat has neither limbs nor sheets', () => {
  const [full, light] = [build(), build({ lite: true })];
  expect(full.sheetA.parent).not.toBeNull();
  // The handle still holds these parts in a light boat; they just hang on no parent, so posing
  // code can go on writing to them.
  expect([light.sheetA.parent, light.helm!.userData.limbs.thighF.parent]).toEqual([null, null]);
});

test.each([
  { name: 'tack', out: 0.2, lead: 0.4, swing: 0.6 },
  { name: 'gybe', out: 1.2, lead: 0.3, swing: 0.6 },
  { name: 'boom over without warning', out: 0.2, lead: 0, swing: 0.5 },
])('the boom never meets the head: $name', ({ out, lead, swing }) => {
  const boat = build();
  const head = new Vector3();
  let least = Number.POSITIVE_INFINITY;
  // Starts a second early so that the sailor is settled on the old side before `want` flips at 0.
  for (let t = -1; t < 3; t += DT) {
    const share = Math.max(0, Math.min(1, (t - lead) / swing));
    // For the tack, share is 0.5 at t = 0.7, which puts the boom at 0; by t = 1 it has reached
    // -0.2. With a lead of 0 the boom moves as soon as `want` flips.
    const boom = out * (1 - 2 * share);
    const want = t < 0 ? out : -out;
    poseOptimist(boat, boom, 0, 0.4, t, { dt: DT, want });
    boat.group.updateMatrixWorld(true);
    boat.helm!.userData.head.getWorldPosition(head);
    const [front, aft] = boomEnds(boom);
    least = Math.min(least, distSeg(head.toArray(), front, aft));
  }
  // The head's radius and the boom's.
  expect(least).toBeGreaterThan(0.1 + 0.017);
  expect(boat.helm!.position.x).toBeCloseTo(-0.47);
});

test('a sailor asked to sit to leeward sits there upright', () => {
  const boat = build();
  const pose = (helmSide: number) => {
    for (let t = 0; t < 2; t += DT) poseOptimist(boat, 0.3, 0, 0.08, t, { dt: DT, helmSide, cheap: true });
    const { hips, head } = boat.helm!.userData;
    boat.group.updateMatrixWorld(true);
    return [
      boat.helm!.scale.x,
      head.getWorldPosition(new Vector3()).y - hips.getWorldPosition(new Vector3()).y,
    ];
  };
  // Order matters: the second pose starts from the first, so the sailor has to cross over and be
  // fully mirrored within two seconds.
  const [windward, leeward] = [pose(1), pose(-1)];
  expect(leeward).toEqual([-1, expect.closeTo(windward[1]!, 1)]);
});

test('the hands hold tiller and sheet on both sides', () => {
  for (const side of [1, -1]) {
    const boat = build();
    for (let t = 0; t < 2; t += DT)
      poseOptimist(boat, 0.2 * side, 0.1 * side, 0.8, t, { dt: DT, yawRate: 0.2 });
    boat.group.updateMatrixWorld(true);
    const { handA, handF } = boat.helm!.userData;
    // The point one unit along the rod's own y axis, taken through its scale and rotation, has to
    // land on the hand.
    const end = (rod: Object3D) => rod.localToWorld(new Vector3(0, 1, 0));
    expect(end(boat.ext).distanceTo(handA.getWorldPosition(new Vector3()))).toBeLessThan(1e-6);
    expect(end(boat.sheetC).distanceTo(handF.getWorldPosition(new Vector3()))).toBeLessThan(1e-6);
  }
});

test('a strong puff is pumped twice, and not again for a while', () => {
  const dyn = newDynamics(755, 0, 0);
  const motion = { lean: 0, rollDev: 0, pull: 0, glance: 0 };
  const pulls: number[] = [];
  for (let t = 0; t < 12; t += DT) {
    // Gust jumps from 0.2 to 0.5 near 0.1, 3.1, 6.1 and 9.1 seconds: four puffs, of which only the
    // first may be answered, with two hauls.
    const gust = t % 3 < 0.1 ? 0.2 : 0.5;
    stepDynamics(dyn, 0, { heel: 0, w01: 0.5, gust, yawRate: 0, t }, DT, motion);
    pulls.push(motion.pull);
  }
  // Counts upward crossings of 0.9, so a pull held for many frames is one haul.
  const hauls = pulls.filter((pull, i) => pull > 0.9 && pulls[i - 1]! <= 0.9);
  expect(hauls).toHaveLength(2);
});

test('a cheap pose leaves a steady cloth alone', () => {
  const boat = build();
  const { version } = boat.sailGeom.getAttribute('position') as { version: number } & object;
  const pose = (boom: number, wind: number) => {
    poseOptimist(boat, boom, 0, wind, 0, { dt: DT, cheap: true });
    // three.js raises `version` whenever an attribute is flagged for upload, so this counts
    // reshapings since the boat was built. The totals run on: the small change adds none, the
    // change of side one, the stronger wind one more.
    return (boat.sailGeom.getAttribute('position') as { version: number } & object).version - version;
  };
  expect([pose(0.2, 0.3), pose(0.25, 0.31), pose(-0.2, 0.31), pose(-0.2, 0.5)]).toEqual([1, 1, 2, 3]);
});

test('a middle boat is six meshes and a lid whose faces all point the way their normals do', () => {
  const boat = makeOptimistMid(template(), { sailMat });
  const meshes = meshesOf(boat.group);
  expect(meshes).toHaveLength(7);
  const [a, b, c, normal] = [new Vector3(), new Vector3(), new Vector3(), new Vector3()];
  // Stepping by three reads whole triangles only where there is no index, so indexed geometries
  // are passed over.
  for (const { geometry } of meshes.filter((mesh) => !mesh.geometry.index && mesh.name !== 'lid')) {
    const positions = geometry.getAttribute('position');
    let inward = 0;
    for (let i = 0; i < positions.count; i += 3) {
      a.fromBufferAttribute(positions, i);
      b.fromBufferAttribute(positions, i + 1).sub(a);
      c.fromBufferAttribute(positions, i + 2).sub(a);
      normal.fromBufferAttribute(geometry.getAttribute('normal'), i);
      // `cross` overwrites `b`, which is read afresh for the next triangle. The small margin lets
      // slivers with almost no area pass.
      if (b.cross(c).dot(normal) < -1e-9) inward++;
    }
    expect(inward).toBe(0);
  }
});

test('the middle boat’s sailor does not get across before the boom does', () => {
  const boat = makeOptimistMid(template(), { sailMat });
  // The boom stays at 0.3 throughout, so even after 60 calls the sailor waits just past the
  // centreline, mirrored and lowered to 0.775 of full height.
  for (let i = 0; i < 60; i++) poseOptimistMid(boat, 0.3, 0.3, -1);
  expect(boat.helm.position.toArray()).toEqual([
    expect.closeTo(-0.0705),
    expect.closeTo(0.2),
    expect.closeTo(-0.52),
  ]);
  expect(boat.helm.scale.toArray()).toEqual([-1, expect.closeTo(0.775), 1]);
});
