import { clamp } from '#base/numbers';
import { mulberry32 } from '#base/rng';

/** A yarn is a chain of so many segments; joint 0 is where it is tied. */
export const SEGS = 4;

/** Seconds. After a long frame the rest of the time is forgotten: yarns have no history worth catching up on. */
const STEP = 1 / 120;
const LONGEST = 6 * STEP;

const FLICKER = { hz: 1, byWind: 0.45, mostWind: 12, limp: 0.35 };
const UNREST = { flying: 0.95, limp: 0.55 };
/** A stalled yarn circles from this stall on. */
const CIRCLING = { from: 0.4, over: 0.4, size: 0.55, pace: 0.6 };
const WEIGHT = 0.05;
/** Stiffness of the root (1/s²), how much softer each segment is than the one before, and the share of damping. */
const SPRING = { root: 1500, softer: 0.5, damping: 0.45 };
/** Radians and radians a second. */
const MOST = { bend: 2.4, rate: 30 };
const LEAN_S = 0.12;

const scratchGoals = new Float32Array(SEGS);

/** What moves a yarn; all from 0 to 1 but the wind (m/s). */
export interface Drive {
  lift: number;
  stall: number;
  flutter: number;
  limp: boolean;
  aws: number;
}

/** The side of the cloth that a yarn is tied to: +1 starboard, −1 port, 0 free on the leech. */
type Face = 1 | -1 | 0;

/** One yarn. Angles are radians in the cloth's plane: 0 streams aft, positive points to the head of the sail. */
export class Tail {
  /** Of each segment: its angle and the angle's rate, against the segment before. */
  readonly rel = new Float32Array(SEGS);
  readonly vel = new Float32Array(SEGS);
  /** Of each segment: its angle against the cloth, and how far it leans off it to starboard. */
  readonly abs = new Float32Array(SEGS);
  readonly out = new Float32Array(SEGS);
  /** Where down is: its angle in the cloth's plane, and how much of it points off the cloth to starboard (−1 to 1). */
  g = -Math.PI / 2;
  gn = 0;
  /** Phases and tempo of its own. */
  private readonly ph: readonly [number, number, number];
  private readonly fk: number;
  /** The flicker's phase so far, radians. */
  private turned = 0;
  /** Seconds handed in and not yet stepped. */
  private acc = 0;

  constructor(
    seed: number,
    readonly face: Face,
  ) {
    const random = mulberry32(seed);
    this.ph = [angle(random), angle(random), angle(random)];
    this.fk = 0.8 + 0.4 * random();
  }

  /** Moves on by `dt` seconds. */
  step(dt: number, drive: Drive): void {
    const { rel, abs, out } = this;
    const { stall, flutter, limp, aws } = drive;
    const calm = this.calmGoals(drive);
    const lean = this.leanOf(drive);
    const hz = this.fk * (FLICKER.hz + FLICKER.byWind * Math.min(aws, FLICKER.mostWind));
    const turn = 2 * Math.PI * hz * (limp ? FLICKER.limp : 1) * STEP;
    const unrest = flutter * (limp ? UNREST.limp : UNREST.flying);
    const circling = limp ? 0 : CIRCLING.size * stall * clamp((stall - CIRCLING.from) / CIRCLING.over, 0, 1);
    this.acc += clamp(dt, 0, LONGEST);
    for (; this.acc >= STEP; this.acc -= STEP) {
      // Added up, so that a change of the wind changes the flicker's pace and not its place.
      this.turned += turn;
      for (let i = 0; i < SEGS; i++) {
        let goal = calm[i]! + unrest * (0.45 + 0.28 * i) * this.noise(i);
        if (circling) goal += circling * Math.sin(CIRCLING.pace * this.turned + this.ph[0] + 1.1 * i);
        this.swing(i, goal);
        out[i]! += ((lean * (0.7 + 0.1 * i) - out[i]!) * STEP) / LEAN_S;
      }
    }
    let sum = 0;
    for (let i = 0; i < SEGS; i++) {
      sum += rel[i]!;
      abs[i] = sum;
    }
  }

  /** Where the segments would come to rest. */
  private calmGoals({ lift, stall, limp }: Drive): Float32Array {
    const { g, abs } = this;
    if (limp) {
      scratchGoals.fill(0.1);
      scratchGoals[0] = g + 0.12;
      return scratchGoals;
    }
    // The air flows level, however the boat heels.
    scratchGoals[0] = wrapAngle(g + Math.PI / 2) + 1.15 * lift - stall + WEIGHT * Math.sin(g);
    for (let i = 1; i < SEGS; i++) {
      const along = i / (SEGS - 1);
      scratchGoals[i] =
        0.35 * lift * along - 0.75 * stall * (0.4 + along) + WEIGHT * Math.sin(g - abs[i - 1]!);
    }
    return scratchGoals;
  }

  /** How far a yarn without support falls off a heeled cloth; the cloth is in the way on one side. */
  private leanOf({ limp, stall, lift }: Drive): number {
    const { face, gn } = this;
    const lean = Math.asin(clamp(gn, -1, 1)) * (limp ? 1 : 0.6 * stall * (1 - lift));
    return face * lean < 0 ? 0 : lean;
  }

  /** From −1 to 1; it runs along the yarn. */
  private noise(i: number): number {
    const { ph, turned } = this;
    const sum =
      Math.sin(turned + ph[0] + 0.9 * i) +
      0.6 * Math.sin(1.7 * turned + ph[1] + 1.3 * i) +
      0.35 * Math.sin(2.6 * turned + ph[2] + 1.7 * i);
    return sum / 1.95;
  }

  private swing(i: number, goal: number): void {
    const { rel, vel } = this;
    const stiffness = SPRING.root / (1 + SPRING.softer * i);
    const damping = 2 * SPRING.damping * Math.sqrt(stiffness);
    const force = stiffness * (goal - rel[i]!) - damping * vel[i]!;
    const rate = clamp(vel[i]! + force * STEP, -MOST.rate, MOST.rate);
    const bend = rel[i]! + rate * STEP;
    rel[i] = clamp(bend, -MOST.bend, MOST.bend);
    vel[i] = Math.abs(bend) > MOST.bend && bend * rate > 0 ? 0 : rate;
  }
}

/** The joints of a yarn of a length: by two in `out`, how far aft and up from where it is tied, and in `side` how far
 *  off the cloth to starboard. */
export function tailPoints(tail: Tail, length: number, out: Float32Array, side?: Float32Array): Float32Array {
  const segment = length / SEGS;
  let aft = 0;
  let up = 0;
  let off = 0;
  out[0] = out[1] = 0;
  if (side) side[0] = 0;
  for (let i = 0; i < SEGS; i++) {
    const lean = tail.out[i]!;
    const flat = segment * Math.cos(lean);
    aft += flat * Math.cos(tail.abs[i]!);
    up += flat * Math.sin(tail.abs[i]!);
    off += segment * Math.sin(lean);
    out[2 * i + 2] = aft;
    out[2 * i + 3] = up;
    if (side) side[i + 1] = off;
  }
  return out;
}

function angle(random: () => number): number {
  return 2 * Math.PI * random();
}

function wrapAngle(radians: number): number {
  return Math.atan2(Math.sin(radians), Math.cos(radians));
}
