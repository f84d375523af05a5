import type { PointTaker, Tails } from '../tails';
import { areAlike } from './alike';

export type DrawnTails = Pick<Tails, 'eachPoint' | 'cssColor'>;

const MAX_POINTS = 400;
/** A tail fades by this share of its opacity toward the oldest end, in so many steps: one stroke then covers many
 *  points. */
const FADE = { by: 0.85, steps: 12 };
/** Boats sail straight most of the time: points this near to the line are left out, px. */
const TOLERANCE = 0.4;

/** A boat's tail as a line with few corners, kept from frame to frame: reading the track costs more than drawing it. */
export class MapTail {
  /** Scene metres, in arrays that only grow; a break's x is not a number. Colour and opacity are those of the line from
   *  a corner on. */
  readonly xs: number[] = [];
  readonly zs: number[] = [];
  readonly opacities: number[] = [];
  readonly colours: string[] = [];
  count = 0;
  /** The last corner is the boat itself. */
  isLive = false;
  /** The moment it was read for, and when that was in wall ms. */
  t = Number.NaN;
  readAt = Number.NEGATIVE_INFINITY;

  /** Where the line from the last but one corner leads, as a unit vector: the last one may still move along it. */
  private toX = 0;
  private toZ = 0;
  private tails!: DrawnTails;
  private own = '';
  private tolerance = 0;

  constructor(private readonly id: string) {}

  /** Reads the track as of `t`, exactly enough for `mpp` metres a px; `own` is the boat's colour. */
  read(tails: DrawnTails, own: string, mpp: number, t: number, now: number): void {
    this.tails = tails;
    this.own = own;
    this.tolerance = TOLERANCE * mpp;
    this.t = t;
    this.readAt = now;
    this.count = 0;
    this.isLive = false;
    tails.eachPoint(this.id, t, MAX_POINTS, this.take);
  }

  private readonly take: PointTaker = (x, z, age, index, isNow, isHead) => {
    const opacity = Math.round((1 - FADE.by * age) * FADE.steps) / FADE.steps;
    const exact = this.tails.cssColor(this.id, index, this.own, isHead);
    const before = this.count ? this.colours[this.count - 1]! : exact;
    const colour = areAlike(exact, before) ? before : exact;
    const at = this.extendsLine(x, z) ? this.count - 1 : this.count;
    this.count = at + 1;
    this.xs[at] = x;
    this.zs[at] = z;
    this.opacities[at] = opacity;
    this.colours[at] = colour;
    this.isLive = isNow;
  };

  /** Whether the last corner can move on to a point: the line looks the same before and after it, and is straight. */
  private extendsLine(x: number, z: number): boolean {
    const { xs, zs, opacities, colours, count, toX, toZ } = this;
    const last = count - 1;
    const from = count - 2;
    if (last < 0) return false;
    const dx = x - xs[last]!;
    const dz = z - zs[last]!;
    if (from >= 0 && opacities[last] === opacities[from] && colours[last] === colours[from]) {
      const aside = (x - xs[from]!) * toZ - (z - zs[from]!) * toX;
      if (Math.abs(aside) < this.tolerance && dx * toX + dz * toZ >= 0) return true;
    }
    const length = Math.sqrt(dx * dx + dz * dz) || 1;
    this.toX = dx / length;
    this.toZ = dz / length;
    return false;
  }
}
