import {
  BoxGeometry,
  BufferAttribute,
  BufferGeometry,
  Color,
  ConeGeometry,
  CylinderGeometry,
  Group,
  Mesh,
  MeshLambertMaterial,
  type Object3D,
} from 'three';
import { mergeGeometries } from 'three/addons/utils/BufferGeometryUtils.js';
import { fillShade } from './fill';
import { LAND_COLOUR } from './terrain/ground';

/** A simple model of a well-known sight, for where the venue's files have none. */
export interface Placeholder {
  id: string;
  lat: number;
  lon: number;
  /** Trees keep this far away, metres, even where the model gives way. */
  radius: number;
  model(): Object3D;
  /** Gives way when the venue has a building of this kind near. */
  packKind?: 'castle';
  /** What stands there when the land has real hills; null for nothing. Missing: the model itself. */
  onRelief?: (() => Object3D) | null;
}

/** Brisvane's lighthouse; the great dune lies about 1480 m south and 440 m west of it. */
const BRISVANE_LIGHTHOUSE = { lat: 55.3805, lon: 21.052 };
const KORVALE_DUNE = { lat: 55.3672, lon: 21.045 };

export const LANDMARKS: readonly Placeholder[] = [
  { id: 'trakai-castle', lat: 54.65235, lon: 24.93365, radius: 90, model: castle, packKind: 'castle' },
  {
    id: 'brisvane-lighthouse',
    ...BRISVANE_LIGHTHOUSE,
    radius: 120,
    model: lighthouse,
    onRelief: lighthouseTower,
  },
  { id: 'korvale-dune', ...KORVALE_DUNE, radius: 650, model: dune, onRelief: null },
];

const COL = {
  land: LAND_COLOUR,
  sand: new Color('#e0c98f'),
  brick: new Color('#a2432c'),
  brickDark: new Color('#7d3020'),
  roof: new Color('#5c2a22'),
  white: new Color('#f1efe8'),
  red: new Color('#c8322b'),
  glass: new Color('#ffe9a8'),
  lanternGlow: new Color('#6a5420'),
};

const CASTLE_BEARING = 20;
const HILL = { radius: 260, height: 26 };
/** Walls and hills reach this far below their foot, so that none of them floats where no land is drawn, metres. */
const SUNK = 1;
const BUMP = { rings: 10, points: 28 };

/** A red castle: a walled court, and a palace with its keep behind it. Metres, the court toward +z. */
function castle(): Object3D {
  const { brick, brickDark, roof } = COL;
  const model = facetedMesh(
    mergeGeometries([
      box(62, 9, 2, 0, 28, brick),
      box(62, 9, 2, 0, -6, brick),
      box(2, 9, 34, -31, 11, brick),
      box(2, 9, 34, 31, 11, brick),
      ...[
        [-31, 28],
        [31, 28],
        [-31, -6],
        [31, -6],
        [0, 28],
      ].flatMap(([x, z]) => tower(4.6, 15, 8, brick, roof, x!, z!)),
      box(34, 16, 26, 0, -34, brick),
      gable(26, 34, 9, roof)
        .rotateY(Math.PI / 2)
        .translate(0, 16, -34),
      box(10, 31, 10, 0, -19, brickDark),
      painted(new ConeGeometry(8.2, 9, 4).rotateY(Math.PI / 4).translate(0, 35.5, -19), roof),
      ...tower(4, 18, 7, brick, roof, -17, -47),
      ...tower(4, 18, 7, brick, roof, 17, -47),
    ]),
  );
  model.rotation.y = (-CASTLE_BEARING * Math.PI) / 180;
  return model;
}

/** A banded tower on its hill. */
function lighthouse(): Object3D {
  const model = lighthouseTower();
  for (const part of model.children) part.position.y = HILL.height;
  model.add(bump(HILL.radius, HILL.height, COL.land));
  return model;
}

function lighthouseTower(): Object3D {
  const band = 29 / 6;
  const widthAt = (i: number) => 2.6 - 0.12 * i;
  const bands = Array.from({ length: 6 }, (_, i) =>
    painted(
      new CylinderGeometry(widthAt(i + 1), widthAt(i), band, 8).translate(0, (i + 0.5) * band, 0),
      i % 2 ? COL.white : COL.red,
    ),
  );
  const cap = painted(new ConeGeometry(2, 1.8, 8).translate(0, 32.3, 0), COL.red);
  const lantern = new Mesh(
    new CylinderGeometry(1.6, 1.6, 2.4, 8).translate(0, 30.2, 0),
    new MeshLambertMaterial({ color: COL.glass, emissive: COL.lanternGlow, flatShading: true }),
  );
  return new Group().add(facetedMesh(mergeGeometries([...bands, cap])), lantern);
}

function dune(): Object3D {
  const model = bump(430, 48, COL.sand);
  model.scale.z = 1.35;
  return model;
}

/** A smooth round hill, a raised cosine. */
function bump(radius: number, height: number, colour: Color): Mesh {
  const positions = [0, height, 0];
  const faces: number[] = [];
  for (let ring = 1; ring <= BUMP.rings; ring++) {
    const share = ring / BUMP.rings;
    const y = ring === BUMP.rings ? -SUNK : (height * (1 + Math.cos(Math.PI * share))) / 2;
    const outer = 1 + (ring - 1) * BUMP.points;
    const inner = outer - BUMP.points;
    for (let i = 0; i < BUMP.points; i++) {
      const angle = (2 * Math.PI * i) / BUMP.points;
      positions.push(radius * share * Math.cos(angle), y, radius * share * Math.sin(angle));
      const next = (i + 1) % BUMP.points;
      if (ring === 1) faces.push(0, outer + next, outer + i);
      else faces.push(inner + i, inner + next, outer + i, inner + next, outer + next, outer + i);
    }
  }
  const geometry = new BufferGeometry();
  geometry.setAttribute('position', new BufferAttribute(new Float32Array(positions), 3));
  geometry.setIndex(faces);
  geometry.computeVertexNormals();
  return facetedMesh(painted(geometry, colour));
}

function tower(
  radius: number,
  height: number,
  roofHeight: number,
  wall: Color,
  roof: Color,
  x: number,
  z: number,
  sides = 10,
): BufferGeometry[] {
  return [
    painted(
      new CylinderGeometry(radius, 1.05 * radius, height + SUNK, sides).translate(x, (height - SUNK) / 2, z),
      wall,
    ),
    painted(
      new ConeGeometry(1.18 * radius, roofHeight, sides).translate(x, height + roofHeight / 2, z),
      roof,
    ),
  ];
}

/** A prism on its foot: a triangle `width` wide and `height` high, `depth` long. */
function gable(width: number, depth: number, height: number, colour: Color): BufferGeometry {
  // A cylinder of three sides lying on one of them.
  const prism = new CylinderGeometry(1, 1, depth, 3).rotateX(Math.PI / 2).rotateZ(Math.PI);
  prism.computeBoundingBox();
  const { min, max } = prism.boundingBox!;
  prism.translate(0, -min.y, 0).scale(width / (max.x - min.x), height / (max.y - min.y), 1);
  return painted(prism, colour);
}

/** A box on its foot. */
function box(
  width: number,
  height: number,
  depth: number,
  x: number,
  z: number,
  colour: Color,
): BufferGeometry {
  return painted(new BoxGeometry(width, height + SUNK, depth).translate(x, (height - SUNK) / 2, z), colour);
}

function painted(geometry: BufferGeometry, colour: Color): BufferGeometry {
  const { count } = geometry.attributes.position!;
  const colours = new Float32Array(count * 3);
  for (let i = 0; i < count; i++) colour.toArray(colours, i * 3);
  return geometry.setAttribute('color', new BufferAttribute(colours, 3));
}

function facetedMesh(geometry: BufferGeometry): Mesh {
  return fillShade(new Mesh(geometry, new MeshLambertMaterial({ vertexColors: true, flatShading: true })));
}
