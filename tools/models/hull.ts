import { between, type Color, mix, type Shape, type Vec3 } from './shape';

/** One cross-section that the hull passes through, metres; between them it runs as a smooth curve. */
interface Station {
  z: number;
  /** Half the width at the sheer. */
  half: number;
  sheer: number;
  keel: number;
  /** How square the bilge is: 1 a straight V, 2 an ellipse, more is boxier. */
  bilge: number;
}

/** Facets on each side below the waterline, where the paint changes. */
const BELOW = 2;

interface Hull {
  /** The section at a place, from the port sheer round the keel to the starboard one. */
  section(z: number): Vec3[];
  station(z: number): Station;
  /** Slices from the stern to the bow. */
  cuts: number[];
}

/** A round-bilged hull through its stations, which are told from the stern to the bow. */
export function hullThrough(
  stations: Station[],
  { slices, corners, waterline }: { slices: number; corners: number; waterline?: number },
): Hull {
  const stern = stations[0]!.z;
  const bow = stations.at(-1)!.z;
  const station = (z: number) => stationAt(stations, z);
  return {
    station,
    section: (z) => sectionOf(station(z), corners, waterline),
    // Finer toward the bow, where the lines bend most.
    cuts: Array.from({ length: slices + 1 }, (_, i) => mix(stern, bow, (i / slices) ** 0.85)),
  };
}

/** The outside, closed by a transom, with another paint under the waterline. */
export function plank(shape: Shape, hull: Hull, color: Color, below = color, notch?: Notch): void {
  const rows = hull.cuts.map(hull.section);
  const middle = (rows[0]!.length - 1) / 2;
  const paint = (column: number) => (Math.abs(column + 0.5 - middle) < BELOW ? below : color);
  shape.skin((_, column) => paint(column), rows);
  shape.face(color, ...rows.at(-1)!.slice().reverse());

  const edge = rows[0]!.slice(0, middle + 1);
  for (let i = 0; i < middle; i++) {
    closeTransom(shape, edge[i]!, edge[i + 1]!, paint(i), notch);
  }
}

/** One strip of the transom, between two heights of its port edge. */
function closeTransom(shape: Shape, high: Vec3, low: Vec3, color: Color, notch?: Notch): void {
  const mirrored = ([x, y, z]: Vec3): Vec3 => [-x, y, z];
  if (!notch || high[1] <= notch.floor) {
    shape.face(color, high, low, mirrored(low), mirrored(high));
    return;
  }
  let foot = low;
  if (low[1] < notch.floor) {
    foot = between(high, low, (high[1] - notch.floor) / (high[1] - low[1]));
    closeTransom(shape, foot, low, color);
  }
  const inner = ([, y, z]: Vec3): Vec3 => [notch.half, y, z];
  const post = [high, foot, inner(foot), inner(high)];
  shape.face(color, ...post);
  shape.face(color, ...post.map(mirrored).reverse());
}

/** Where the transom is cut away down to a cockpit's floor. */
interface Notch {
  half: number;
  floor: number;
}

export interface Well {
  front: number;
  back: number;
  /** Half the width, at the front and at the back. */
  half: [front: number, back: number];
  /** Height of its floor. */
  floor: number;
}

/** A crowned deck from sheer to sheer, with a cockpit let into it; an open one runs out over the stern. */
export function layDeck(
  shape: Shape,
  hull: Hull,
  { crown, well, color, floor }: { crown: number; well: Well; color: Color; floor: Color },
): void {
  const open = well.back <= hull.cuts[0]!;
  const isInside = (z: number) => z > well.back + 0.02 && z < well.front - 0.02;
  const cuts = [...new Set([...hull.cuts.filter((z) => open || Math.abs(z - well.back) > 0.02), well.front])]
    .concat(open ? [] : well.back)
    .sort((a, b) => a - b);
  const wellHalf = (z: number) =>
    mix(well.half[1], well.half[0], Math.min(1, Math.max(0, (z - well.back) / (well.front - well.back))));
  const height = (x: number, z: number) => {
    const { half, sheer } = hull.station(z);
    // It flattens out where the bow narrows.
    const rise = crown * Math.min(1, half / 0.5);
    return sheer + rise * Math.max(0, 1 - (x / Math.max(half, 0.01)) ** 2);
  };
  const row = (z: number): Vec3[] => {
    const { half } = hull.station(z);
    const edge = Math.min(wellHalf(z), half * 0.8);
    return [-half, -mix(half, edge, 0.5), -edge, 0, edge, mix(half, edge, 0.5), half].map((x) => [
      x,
      height(x, z),
      z,
    ]);
  };
  for (let i = 0; i + 1 < cuts.length; i++) {
    const [back, front] = [row(cuts[i]!), row(cuts[i + 1]!)];
    if (!isInside((cuts[i]! + cuts[i + 1]!) / 2)) {
      shape.skin(color, [back, front]);
      continue;
    }
    shape.skin(color, [back.slice(0, 3), front.slice(0, 3)]);
    shape.skin(color, [back.slice(4), front.slice(4)]);
    const low = ([x, , z]: Vec3): Vec3 => [x * 0.94, well.floor, z];
    shape.skin(color, [
      [back[2]!, low(back[2]!)],
      [front[2]!, low(front[2]!)],
    ]);
    shape.skin(color, [
      [low(back[4]!), back[4]!],
      [low(front[4]!), front[4]!],
    ]);
    shape.skin(floor, [
      [low(back[2]!), low(back[4]!)],
      [low(front[2]!), low(front[4]!)],
    ]);
  }
  endWall(well.front, -1);
  if (!open) endWall(well.back, 1);
  closeStern();

  /** The gap between the crowned deck and the transom's straight top. */
  function closeStern(): void {
    const edge = row(cuts[0]!);
    if (!open) {
      shape.face(color, ...edge);
      return;
    }
    const under = ([x, , z]: Vec3): Vec3 => [x, edge[0]![1], z];
    shape.face(color, ...edge.slice(0, 3), under(edge[2]!));
    shape.face(color, under(edge[4]!), ...edge.slice(4));
  }

  function endWall(z: number, facing: 1 | -1): void {
    const top = row(z).slice(2, 5);
    const wall: Vec3[] = [
      [top[0]![0] * 0.94, well.floor, z],
      [top[2]![0] * 0.94, well.floor, z],
      ...top.reverse(),
    ];
    shape.face(color, ...(facing === 1 ? wall : wall.reverse()));
  }
}

function sectionOf(station: Station, corners: number, waterline?: number): Vec3[] {
  const { z, half, sheer, keel, bilge } = station;
  const depth = sheer - keel;
  // One corner runs along the waterline, so that the paint ends in a clean edge.
  const wet =
    waterline === undefined
      ? (BELOW / corners) * (Math.PI / 2)
      : Math.acos(Math.min(1, (sheer - waterline) / depth) ** (bilge / 2));
  const side = Array.from({ length: corners + 1 }, (_, i): Vec3 => {
    const angle = i <= BELOW ? (wet * i) / BELOW : mix(wet, Math.PI / 2, (i - BELOW) / (corners - BELOW));
    const down = i === corners ? 0 : Math.cos(angle) ** (2 / bilge);
    return [half * Math.sin(angle) ** (2 / bilge), sheer - down * depth, z];
  });
  return [...side.slice(1).reverse(), ...side.map(([x, y]): Vec3 => [-x, y, z])];
}

function stationAt(stations: Station[], z: number): Station {
  const last = stations.length - 1;
  let i = 0;
  while (i < last - 1 && z > stations[i + 1]!.z) i++;
  const near = [i - 1, i, i + 1, i + 2].map((k) => stations[Math.min(last, Math.max(0, k))]!);
  const [, from, to] = near;
  const share = (z - from!.z) / (to!.z - from!.z);
  const along = (key: 'half' | 'sheer' | 'keel' | 'bilge') =>
    curve(
      near.map((station) => station.z),
      near.map((station) => station[key]),
      share,
    );
  return {
    z,
    half: Math.max(0, along('half')),
    sheer: along('sheer'),
    keel: along('keel'),
    bilge: along('bilge'),
  };
}

/** A cubic between the middle two of four points that are not evenly spaced. */
function curve(at: number[], values: number[], share: number): number {
  const span = at[2]! - at[1]!;
  const slope = (a: number, b: number) =>
    at[b] === at[a] ? 0 : (values[b]! - values[a]!) / (at[b]! - at[a]!);
  const start = (at[0] === at[1] ? slope(1, 2) : slope(0, 2)) * span;
  const end = (at[2] === at[3] ? slope(1, 2) : slope(1, 3)) * span;
  const s2 = share * share;
  const s3 = s2 * share;
  return (
    values[1]! * (2 * s3 - 3 * s2 + 1) +
    start * (s3 - 2 * s2 + share) +
    values[2]! * (3 * s2 - 2 * s3) +
    end * (s3 - s2)
  );
}
