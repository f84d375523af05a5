export type Vec3 = readonly [x: number, y: number, z: number];

/** An sRGB colour, 0xRRGGBB. */
export type Color = number;

interface Placing {
  at?: Vec3;
  /** Turns about x, then y, then z, radians. */
  turn?: Vec3;
}

interface TubeOptions {
  sides?: number;
  /** Squeezes the section: its half-width across, as a share of the radius. */
  narrow?: number;
  open?: boolean;
}

/** A mesh under construction, made of flat facets that each have one colour. */
export class Shape {
  private readonly vertices: number[][] = [];
  private readonly triangles: number[] = [];
  private readonly known = new Map<string, number>();

  /** A convex polygon, seen from the side where its points run anticlockwise. */
  face(color: Color, ...points: Vec3[]): this {
    const normal = normalOf(points);
    // Two points may meet where a surface runs out to a tip.
    if (!normal) return this;
    const ids = points.map((point) => this.vertex(point, normal, color));
    // A bent quad folds along its shorter diagonal, which keeps the creases of a round surface even.
    if (points.length === 4 && distance(points[1]!, points[3]!) < distance(points[0]!, points[2]!)) {
      ids.push(ids.shift()!);
    }
    for (let i = 2; i < ids.length; i++) this.triangle(ids[0]!, ids[i - 1]!, ids[i]!);
    return this;
  }

  /** Quads between neighbouring rows of points; seen from where a row step, then a column step turn left. */
  skin(color: Color | ((row: number, column: number) => Color), rows: Vec3[][]): this {
    for (let r = 0; r + 1 < rows.length; r++) {
      const [here, next] = [rows[r]!, rows[r + 1]!];
      for (let c = 0; c + 1 < here.length; c++) {
        const paint = typeof color === 'number' ? color : color(r, c);
        this.face(paint, here[c]!, next[c]!, next[c + 1]!, here[c + 1]!);
      }
    }
    return this;
  }

  /** A rounded rod along a path; one radius for all of it, or one per point. */
  tube(color: Color, path: Vec3[], radius: number | number[], options: TubeOptions = {}): this {
    const { sides = 6, narrow = 1, open = false } = options;
    const rings = path.map((point, i) => {
      const along = unit(minus(path[Math.min(i + 1, path.length - 1)]!, path[Math.max(i - 1, 0)]!));
      const across = unit(cross(along, Math.abs(along[1]) > 0.9 ? [0, 0, -1] : [0, 1, 0]));
      const up = cross(across, along);
      const r = typeof radius === 'number' ? radius : radius[i]!;
      return Array.from({ length: sides + 1 }, (_, k): Vec3 => {
        const angle = (2 * Math.PI * (k % sides)) / sides;
        const [a, b] = [Math.cos(angle) * r * narrow, Math.sin(angle) * r];
        return plus(point, [across[0] * a + up[0] * b, across[1] * a + up[1] * b, across[2] * a + up[2] * b]);
      });
    });
    this.skin(color, rings);
    if (open) return this;
    this.face(color, ...rings[0]!.slice(0, sides));
    return this.face(color, ...rings.at(-1)!.slice(0, sides).reverse());
  }

  /** Width across, height and length fore and aft. */
  box(color: Color, [width, height, length]: Vec3, placing: Placing = {}, taper: Taper = {}): this {
    const top = taper.top ?? 1;
    const [w, h, l] = [width / 2, height / 2, length / 2];
    const corner = (x: number, y: number, z: number): Vec3 =>
      placed([x * w * (y > 0 ? top : 1), y * h, z * l * (y > 0 ? top : 1)], placing);
    const side = (...corners: Vec3[]) => this.face(color, ...corners.map((at) => corner(...at)));
    side([-1, -1, 1], [1, -1, 1], [1, 1, 1], [-1, 1, 1]);
    side([1, -1, -1], [-1, -1, -1], [-1, 1, -1], [1, 1, -1]);
    side([1, -1, 1], [1, -1, -1], [1, 1, -1], [1, 1, 1]);
    side([-1, -1, -1], [-1, -1, 1], [-1, 1, 1], [-1, 1, -1]);
    side([-1, 1, 1], [1, 1, 1], [1, 1, -1], [-1, 1, -1]);
    return side([-1, -1, -1], [1, -1, -1], [1, -1, 1], [-1, -1, 1]);
  }

  /** A foil standing upright, as sections from its lower end to its upper one. */
  foil(color: Color, sections: FoilSection[]): this {
    const rings = sections.map(({ y, front, back, thick }): Vec3[] => {
      const at = (share: number, side: number): Vec3 => [
        (side * thick) / 2,
        y,
        front + (back - front) * share,
      ];
      const ring = [at(0, 0), at(0.12, 0.75), at(0.35, 1), at(1, 0), at(0.35, -1), at(0.12, -0.75), at(0, 0)];
      return ring.reverse();
    });
    this.skin(color, rings);
    this.face(color, ...rings[0]!.slice(0, -1));
    return this.face(color, ...rings.at(-1)!.slice(0, -1).reverse());
  }

  toArrays() {
    const column = (from: number, to: number) => this.vertices.flatMap((vertex) => vertex.slice(from, to));
    return {
      positions: Float32Array.from(column(0, 3)),
      normals: Float32Array.from(column(3, 6)),
      colors: Uint8Array.from(column(6, 10)),
      indices: Uint16Array.from(this.triangles),
    };
  }

  private vertex(at: Vec3, normal: Vec3, color: Color): number {
    const vertex = [...at, ...normal, ...linearBytes(color), 255];
    const key = vertex.map((value) => value.toFixed(5)).join();
    let id = this.known.get(key);
    if (id === undefined) {
      id = this.vertices.push(vertex) - 1;
      this.known.set(key, id);
    }
    return id;
  }

  private triangle(a: number, b: number, c: number): void {
    if (a !== b && b !== c && c !== a) this.triangles.push(a, b, c);
  }
}

interface Taper {
  /** Size of the upper face as a share of the lower one. */
  top?: number;
}

interface FoilSection {
  y: number;
  front: number;
  back: number;
  thick: number;
}

function plus(a: Vec3, b: Vec3): Vec3 {
  return [a[0] + b[0], a[1] + b[1], a[2] + b[2]];
}

export function minus(a: Vec3, b: Vec3): Vec3 {
  return [a[0] - b[0], a[1] - b[1], a[2] - b[2]];
}

export function mix(a: number, b: number, share: number): number {
  return a + (b - a) * share;
}

export function between(a: Vec3, b: Vec3, share: number): Vec3 {
  return [mix(a[0], b[0], share), mix(a[1], b[1], share), mix(a[2], b[2], share)];
}

/** As three converts it: linear light, 0 to 1. */
export function linear(color: Color): Vec3 {
  const channel = (shift: number) => {
    const value = ((color >> shift) & 0xff) / 255;
    return value <= 0.04045 ? value / 12.92 : ((value + 0.055) / 1.055) ** 2.4;
  };
  return [channel(16), channel(8), channel(0)];
}

function linearBytes(color: Color): number[] {
  return linear(color).map((value) => Math.round(value * 255));
}

function placed(point: Vec3, { at = [0, 0, 0], turn = [0, 0, 0] }: Placing): Vec3 {
  let [x, y, z] = point;
  const spin = (a: number, b: number, angle: number) => [
    a * Math.cos(angle) - b * Math.sin(angle),
    a * Math.sin(angle) + b * Math.cos(angle),
  ];
  [y, z] = spin(y, z, turn[0]) as [number, number];
  [z, x] = spin(z, x, turn[1]) as [number, number];
  [x, y] = spin(x, y, turn[2]) as [number, number];
  return plus([x, y, z], at);
}

function distance(a: Vec3, b: Vec3): number {
  return Math.hypot(...minus(a, b));
}

function cross(a: Vec3, b: Vec3): Vec3 {
  return [a[1] * b[2] - a[2] * b[1], a[2] * b[0] - a[0] * b[2], a[0] * b[1] - a[1] * b[0]];
}

function unit(a: Vec3): Vec3 {
  const length = Math.hypot(...a);
  return [a[0] / length, a[1] / length, a[2] / length];
}

/** Summed over the outline, so that it holds for bent quads; none when the polygon has no area. */
function normalOf(points: Vec3[]): Vec3 | null {
  let sum: Vec3 = [0, 0, 0];
  for (let i = 1; i + 1 < points.length; i++) {
    sum = plus(sum, cross(minus(points[i]!, points[0]!), minus(points[i + 1]!, points[0]!)));
  }
  return Math.hypot(...sum) < 1e-9 ? null : unit(sum);
}
