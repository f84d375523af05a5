import { Color } from 'three';
import { clamp, smooth } from '#base/numbers';
import type { Point, Ring } from '#base/outlines';
import type { Relief } from '../files/decode';
import type { Box } from '../shapes/cells';
import type { Steps } from '../slices';

/** Height of the land where it meets the water, metres above its mean level; everything on land stands on it. */
export const LAND_Y = 0.35;

export const LAND_COLOUR = new Color('#6d8c55');

/** Colours by land-cover class; any other class takes the land's. */
const COVER_COL: Readonly<Record<string, Color>> = {
  field: new Color('#9fb06a'),
  grass: new Color('#86a95e'),
  urban: new Color('#8e9a7f'),
  heath: new Color('#8a8a58'),
  wetland: new Color('#5f7d62'),
  forest: new Color('#3e6638'),
  sand: new Color('#dcc68e'),
  rock: new Color('#a39d90'),
};

/** Hills and colours fade out this far inside the venue's box: the land beyond has neither. Metres. */
const EDGE_FADE = 600;

/** What is kept of a place: height above the land's level, upward normal, colour. */
const VALUES = 7;
type GroundSample = Float32Array;

export function newSample(): GroundSample {
  return new Float32Array(VALUES);
}

/** The venue's land exactly as it is drawn, so that what stands on it neither floats nor sinks: a grid of
 *  nodes over the venue's box, each cell split into two triangles from its north-east to its south-west. */
export class Ground {
  /** Cells west to east and north to south. */
  readonly columns: number;
  readonly rows: number;
  readonly cellX: number;
  readonly cellZ: number;
  readonly west: number;
  readonly north: number;
  private readonly nodes: Float32Array;

  /** The land of a relief's every `stride`-th node each way. */
  static *steps(relief: Relief, box: Box, stride: number): Steps<Ground> {
    const ground = new Ground(relief, box, stride);
    yield* ground.writeNodes(relief, box, stride);
    ground.softenColours();
    yield;
    ground.writeNormals();
    yield;
    return ground;
  }

  private constructor(relief: Relief, box: Box, stride: number) {
    const [x0, z0] = relief.node(0, 0);
    const [x1, z1] = relief.node(stride, stride);
    this.cellX = x1 - x0;
    this.cellZ = z0 - z1;
    this.west = x0 + Math.floor((box[0] - x0) / this.cellX) * this.cellX;
    this.north = z0 + Math.floor((box[1] - z0) / this.cellZ) * this.cellZ;
    this.columns = Math.ceil((box[2] - this.west) / this.cellX);
    this.rows = Math.ceil((box[3] - this.north) / this.cellZ);
    this.nodes = new Float32Array((this.columns + 1) * (this.rows + 1) * VALUES);
  }

  /** The grid's lines, so that everything cut along one is cut at the very same place. */
  x(column: number): number {
    return this.west + column * this.cellX;
  }

  z(row: number): number {
    return this.north + row * this.cellZ;
  }

  /** Metres above the land's level; 0 outside the box. */
  height = (x: number, z: number): number => {
    const gx = (x - this.west) / this.cellX;
    const gz = (z - this.north) / this.cellZ;
    if (!(gx >= 0 && gz >= 0 && gx <= this.columns && gz <= this.rows)) return 0;
    return this.at(x, z, scratchSample)[0]!;
  };

  at(x: number, z: number, result: GroundSample): GroundSample {
    const gx = clamp((x - this.west) / this.cellX, 0, this.columns);
    const gz = clamp((z - this.north) / this.cellZ, 0, this.rows);
    const column = Math.min(this.columns - 1, Math.floor(gx));
    const row = Math.min(this.rows - 1, Math.floor(gz));
    const east = gx - column;
    const south = gz - row;
    const northEast = this.offset(column + 1, row);
    const southWest = this.offset(column, row + 1);
    const isNorthWest = east + south < 1;
    const corner = isNorthWest ? this.offset(column, row) : this.offset(column + 1, row + 1);
    const toEast = isNorthWest ? east : 1 - south;
    const toSouth = isNorthWest ? south : 1 - east;
    const { nodes } = this;
    for (let i = 0; i < VALUES; i++) {
      result[i] =
        nodes[corner + i]! * (1 - toEast - toSouth) +
        nodes[northEast + i]! * toEast +
        nodes[southWest + i]! * toSouth;
    }
    return result;
  }

  /** A ring with a further point wherever it passes from one of the ground's triangles into another. */
  fitted(ring: Ring): Ring {
    return ring.flatMap((from, i) => {
      const to = ring[(i + 1) % ring.length]!;
      const shares = this.breaks(from, to).sort((a, b) => a - b);
      return [
        from,
        ...shares.map((t): Point => [from[0] + (to[0] - from[0]) * t, from[1] + (to[1] - from[1]) * t]),
      ];
    });
  }

  /** Where a line crosses the grid's columns, rows and diagonals, as shares of its length. */
  private breaks([ax, az]: Point, [bx, bz]: Point): number[] {
    const columns = [(ax - this.west) / this.cellX, (bx - this.west) / this.cellX] as const;
    const rows = [(az - this.north) / this.cellZ, (bz - this.north) / this.cellZ] as const;
    const diagonals = [columns[0] + rows[0], columns[1] + rows[1]] as const;
    return [columns, rows, diagonals].flatMap(([from, to]) => {
      const shares: number[] = [];
      for (let line = Math.ceil(Math.min(from, to)); line < Math.max(from, to); line++) {
        const share = (line - from) / (to - from);
        if (share > 0 && share < 1) shares.push(share);
      }
      return shares;
    });
  }

  private offset(column: number, row: number): number {
    return (row * (this.columns + 1) + column) * VALUES;
  }

  private *writeNodes(relief: Relief, box: Box, stride: number): Steps<void> {
    const { nx, ny, h, cls, classes } = relief;
    const [x0, z0] = relief.node(0, 0);
    const firstColumn = Math.round((this.west - x0) / this.cellX);
    const firstRow = Math.round((this.north - z0) / this.cellZ);
    const colour = new Color();
    for (let row = 0; row <= this.rows; row++) {
      for (let column = 0; column <= this.columns; column++) {
        const i = (firstColumn + column) * stride;
        const j = -(firstRow + row) * stride;
        // The relief need not reach over the whole box; beyond it the land is level.
        const k = i >= 0 && j >= 0 && i < nx && j < ny ? j * nx + i : -1;
        const x = this.x(column);
        const z = this.z(row);
        const share = smooth(0, EDGE_FADE, Math.min(x - box[0], box[2] - x, z - box[1], box[3] - z));
        const offset = this.offset(column, row);
        const found = cls?.[k];
        // A node in the water takes the cover of the shore beside it.
        const cover = found ? classes[found - 1] : relief.classAt(...relief.node(i, j));
        colour.copy(LAND_COLOUR).lerp(COVER_COL[cover ?? ''] ?? LAND_COLOUR, share);
        this.nodes[offset] = (h[k] ?? 0) * share;
        colour.toArray(this.nodes, offset + 4);
      }
      yield;
    }
  }

  /** Woods and fields run into each other instead of following the grid in steps. */
  private softenColours(): void {
    const sharp = this.nodes.slice();
    const neighbours = [-VALUES, VALUES, -(this.columns + 1) * VALUES, (this.columns + 1) * VALUES];
    for (let row = 1; row < this.rows; row++) {
      for (let column = 1; column < this.columns; column++) {
        const offset = this.offset(column, row);
        for (let i = offset + 4; i < offset + VALUES; i++) {
          let sum = 0;
          for (const neighbour of neighbours) sum += sharp[i + neighbour]!;
          this.nodes[i] = sharp[i]! / 3 + sum / 6;
        }
      }
    }
  }

  private writeNormals(): void {
    const heightAt = (column: number, row: number) =>
      this.nodes[this.offset(clamp(column, 0, this.columns), clamp(row, 0, this.rows))]!;
    for (let row = 0; row <= this.rows; row++) {
      for (let column = 0; column <= this.columns; column++) {
        const x = (heightAt(column - 1, row) - heightAt(column + 1, row)) / (2 * this.cellX);
        const z = (heightAt(column, row - 1) - heightAt(column, row + 1)) / (2 * this.cellZ);
        const length = Math.hypot(x, 1, z);
        this.nodes.set([x / length, 1 / length, z / length], this.offset(column, row) + 1);
      }
    }
  }
}

const scratchSample = newSample();
