import type { Color } from 'three';
import type { Point, Ring } from '#base/outlines';
import type { Footprint } from '../files/decode';
import { type OrientedBox, orientedBox, signedArea, triangulate } from '../shapes/outline';
import type { Corner, Facets } from './facets';

/** A pitched roof is only laid on a plain enough outline; metres and shares. */
const PITCHED = { mostPoints: 24, leastConvexity: 0.82 };
/** Ridge points this near each other, and gable ends this near their wall, count as one, metres. */
const APEX_TOLERANCE = 0.05;
const GABLE_TOLERANCE = 0.15;

/** Pitches that are not given: a share of the outline's width up to a limit, metres. */
const PITCHES: Record<string, { share: number; most: number }> = {
  cone: { share: 0.9, most: 12 },
  pyramidal: { share: 0.5, most: 8 },
};
const PLAIN_PITCH = { share: 0.38, most: 4.5 };

/** The box that a building's pitched roof is laid over, or null when it gets a flat top. */
export function roofBox({ roof, rings }: Footprint): OrientedBox | null {
  const outline = rings[0]!;
  if (roof === 'flat' || rings.length !== 1 || outline.length > PITCHED.mostPoints) return null;
  const box = orientedBox(outline);
  if (!box) return null;
  const convexity = Math.abs(signedArea(outline)) / Math.max(1e-6, box.hullArea);
  const isPointed = roof === 'cone' || roof === 'pyramidal';
  return isPointed || convexity > PITCHED.leastConvexity ? box : null;
}

/** Roof faces from the top of the walls up to a ridge or a point; gable ends take the wall's colour. */
export function addPitchedRoof(
  facets: Facets,
  { rings, roof, rh }: Footprint,
  box: OrientedBox,
  eaves: number,
  wallColour: Color,
  roofColour: Color,
): void {
  const [cx, cz] = box.center;
  const [ux, uz] = box.axis;
  const pitch = PITCHES[roof] ?? PLAIN_PITCH;
  const ridgeY = eaves + (rh > 0 ? rh : Math.min(pitch.most, pitch.share * box.width));
  const halfRidge = halfRidgeOf(roof, box);
  const ridgeOver = ([x, z]: Point): Corner => {
    const along = Math.max(-halfRidge, Math.min(halfRidge, (x - cx) * ux + (z - cz) * uz));
    return [cx + along * ux, ridgeY, cz + along * uz];
  };

  forEachEdge(rings[0]!, (from, to) => {
    const a: Corner = [from[0], eaves, from[1]];
    const d: Corner = [to[0], eaves, to[1]];
    const ridgeA = ridgeOver(from);
    const ridgeD = ridgeOver(to);
    const outX = (from[0] + to[0]) / 2 - cx;
    const outZ = (from[1] + to[1]) / 2 - cz;
    const out = Math.hypot(outX, outZ) || 1;
    // Where only one end of the ridge stands over the wall, the face between them is a sloping one.
    const offWall = Math.max(distanceToLine(ridgeA, from, to), distanceToLine(ridgeD, from, to));
    const colour = offWall < GABLE_TOLERANCE ? wallColour : roofColour;
    if (Math.hypot(ridgeA[0] - ridgeD[0], ridgeA[2] - ridgeD[2]) < APEX_TOLERANCE) {
      facets.add(a, d, ridgeA, outX / out, 0.5, outZ / out, colour);
    } else {
      facets.add(a, d, ridgeD, outX / out, 0.5, outZ / out, colour);
      facets.add(a, ridgeD, ridgeA, outX / out, 0.5, outZ / out, colour);
    }
  });
}

/** A level surface over an outline, its courtyards left open. */
export function addFlatTop(facets: Facets, [outline, ...holes]: Ring[], y: number, colour: Color): void {
  const { points, faces } = triangulate(outline!, holes);
  const corner = (index: number): Corner => [points[index]![0], y, points[index]![1]];
  for (let i = 0; i < faces.length; i += 3) {
    facets.add(corner(faces[i]!), corner(faces[i + 1]!), corner(faces[i + 2]!), 0, 1, 0, colour);
  }
}

export function forEachEdge(ring: Ring, visit: (from: Point, to: Point) => void): void {
  ring.forEach((from, i) => {
    visit(from, ring[(i + 1) % ring.length]!);
  });
}

function halfRidgeOf(roof: string, { length, width }: OrientedBox): number {
  if (roof === 'gabled') return length / 2;
  return roof === 'hipped' ? Math.max(0, (length - width) / 2) : 0;
}

function distanceToLine([x, , z]: Corner, from: Point, to: Point): number {
  const dx = to[0] - from[0];
  const dz = to[1] - from[1];
  const length = Math.hypot(dx, dz);
  if (length === 0) return Infinity;
  return Math.abs((x - from[0]) * dz - (z - from[1]) * dx) / length;
}
