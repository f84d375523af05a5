/*
 * Decodes a finished venue and turns each broken rule into a line of text; an empty list means
 * that none was found. Land and heights come first, and without them the other checks are skipped.
 * Rings are checked for area, direction and crossings, buildings and bridges for land beneath
 * them, landmarks for their models.
 */
import { Color } from 'three';
import { makeProjector } from '#base/geo';
import {
  decodeHeight,
  decodeLand,
  decodeObstacles,
  decodePack,
  type Footprint,
  heroGeometry,
  insidePoly,
  type LandmarksFile,
  type OutlinePoly,
  type Ring,
  splitPack,
  type VenuePack,
} from '#world/venue/files';
import { crossesItself, signedArea } from './plane';

/** Reads a venue's files back as the pages do and says what is wrong with them. */
export function venueFaults(pack: VenuePack, landmarks: LandmarksFile | null): string[] {
  const proj = makeProjector(...pack.center);
  const land = decodeLand(pack, proj);
  if (!land || !decodeHeight(pack, proj)) return ['no land or no height grid'];
  const heroes = landmarks ? splitPack(pack, landmarks).per : [];
  const footprints = decodePack(pack, proj);
  return [
    ...land.polys.flatMap(landFaults),
    ...footprints.flatMap((building) => buildingFaults(building, land.polys)),
    ...heroes.flatMap((blocks, k) => {
      // `per` is read in the order of the landmarks, so `k` finds the one that these blocks belong
      // to. One with an empty clip claims nothing and passes.
      const { id, clip } = landmarks!.landmarks[k]!;
      return clip.length && !blocks.length ? [`${id} claims no building`] : [];
    }),
    ...(landmarks ? heroFaults(landmarks, proj) : []),
    ...decodeObstacles(landmarks, proj).bridges.flatMap(({ name, line }) =>
      line.every(([x, z]) => land.polys.some((poly) => insidePoly(x, z, poly)))
        ? []
        : [`${name} ends in the water`],
    ),
  ];
}

function landFaults({ outer, holes }: OutlinePoly): string[] {
  return [...ringFaults('land', outer, 1), ...holes.flatMap((hole) => ringFaults('lake', hole, -1))];
}

function buildingFaults({ kind, rings, anchor }: Footprint, land: OutlinePoly[]): string[] {
  const name = `${kind} at ${anchor.map(Math.round)}`;
  const [outline, ...yards] = rings;
  const faults = [...ringFaults(name, outline!, 1), ...yards.flatMap((yard) => ringFaults(name, yard, -1))];
  // One polygon has to hold every corner: an outline spread over two islands counts as standing in
  // the water.
  if (!land.some((poly) => outline!.every(([x, z]) => insidePoly(x, z, poly))))
    faults.push(`${name} stands in the water`);
  return faults;
}

/** `turn` is 1 for an outline and -1 for a hole, seen from above with north up. */
function ringFaults(name: string, ring: Ring, turn: 1 | -1): string[] {
  // z grows to the south, so its sign is turned to get north up.
  const northUp = ring.map(([x, z]): [number, number] => [x, -z]);
  // A lake of 500 m² has the signed area -500, which times -1 passes; a ring below 1 m² fails
  // either way.
  if (signedArea(northUp) * turn < 1) return [`${name}: no area or the wrong way round`];
  return crossesItself(northUp) ? [`${name}: crosses itself at ${ring[0]!.map(Math.round)}`] : [];
}

function heroFaults(file: LandmarksFile, proj: ReturnType<typeof makeProjector>): string[] {
  const palette = file.palette.map((colour) => new Color(colour));
  return file.landmarks.flatMap((landmark) => {
    const { pos, idx } = heroGeometry(landmark, file, proj, 0, palette);
    // Three numbers make a point: with 12 in `pos`, index 3 passes (9 < 12) and index 4 does not.
    const sound = pos.every(Number.isFinite) && idx.every((k) => k * 3 < pos.length);
    return sound && idx.length === landmark.tris * 3 ? [] : [`${landmark.id}: broken model`];
  });
}
