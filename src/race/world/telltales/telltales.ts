import { clamp } from '#base/numbers';
import { approach } from '#race/sim/angles';
import { type FlowInput, flowState, makeFlow } from './flow';
import { leechOffsetAt, offsetAt, type Placement, pairSail, type SailSetting } from './placement';
import { type Drive, Tail } from './yarn';

/** One boat as its telltales feel it. Angles in degrees, to starboard positive; `aws` in m/s. */
export interface TellInput {
  aws: number;
  /** Positive too loose. */
  trimErr: number;
  irons: boolean;
  capsized: boolean;
  awa: number;
  twa: number;
  boom: number;
  heel: number;
  noGo: number;
  bestHeel: number;
  /** The spinnaker is up. */
  spin: boolean;
}

const DEG = Math.PI / 180;
/** Seconds; a longer frame is taken for one of this length. */
const LONGEST = 0.25;
/** A boom nearer to the middle says nothing about the wind's side, degrees. Every class's boom stands further out with
 *  its sheet fully in, or that would look like a tack. */
const BOOM_OVER = 2;
/** In a pair the yarns change roles over so many seconds. */
const ROLE_S = 0.3;
/** The sail flogs from so far inside the no-go angle, and until it has filled also so far outside; degrees. Its yarns
 *  stay wild for `hold` seconds after that and take `rise` to go wild or calm. */
const TACK = { inside: 3, outside: 25, rise: 0.15, hold: 1.2 };
/** Above this height a boat heeled too far luffs early: a degree for every `per` beyond `free`, and gusts flick a yarn. */
const TOP = { from: 0.65, free: 5, per: 5, most: 3 };
const FLICK = { size: 0.14, hz: 0.27, below: 0.2 };
/** A half-stalled leech ribbon comes and goes behind the sail. */
const GUSTS = { slow: { size: 0.3, hz: 0.33 }, fast: { size: 0.12, hz: 0.9 } };
/** The sail luffs as soon as one pair lifts so far, though the whole still looks well: with the top pair of a main that is
 *  where the simulation's own "good" ends. */
const FIRST_SIGN = { lift: 0.75, luff: 0.25 };

const scratchDrive: Drive = { lift: 0, stall: 0, flutter: 0, limp: false, aws: 0 };

/** Two yarns tied at one place, one on each face of the cloth. */
export class Pair {
  readonly flow = makeFlow();
  readonly s: Tail;
  readonly p: Tail;
  /** How far the starboard yarn is in the windward role, 0 to 1. */
  rb = 1;

  constructor(
    seed: number,
    readonly v: number,
  ) {
    this.s = new Tail(seed + 1, 1);
    this.p = new Tail(seed + 2, -1);
  }

  /** The yarn to windward, and the one to leeward. */
  get w(): Tail {
    return this.rb >= 0.5 ? this.s : this.p;
  }

  get l(): Tail {
    return this.rb >= 0.5 ? this.p : this.s;
  }

  step(dt: number, aws: number): void {
    this.stepOne(this.s, this.rb, dt, aws);
    this.stepOne(this.p, 1 - this.rb, dt, aws);
  }

  private stepOne(tail: Tail, toWindward: number, dt: number, aws: number): void {
    const { windward, leeward, limp } = this.flow;
    const toLeeward = 1 - toWindward;
    scratchDrive.lift = toWindward * windward.lift;
    scratchDrive.stall = toWindward * windward.stall + toLeeward * leeward.stall;
    scratchDrive.flutter = toWindward * windward.flutter + toLeeward * leeward.flutter;
    scratchDrive.limp = limp;
    scratchDrive.aws = aws;
    tail.step(dt, scratchDrive);
  }
}

/** A ribbon on the main's leech: it streams while the sail is eased enough and hides behind it when it is not. */
export class LeechYarn {
  readonly flow = makeFlow();
  readonly tail: Tail;
  /** As the ribbon shows it, gusts included. */
  stall = 0;

  constructor(
    seed: number,
    readonly v: number,
  ) {
    this.tail = new Tail(seed, 0);
  }

  step(dt: number, aws: number, age: number, phase: number): void {
    const { leech, limp } = this.flow;
    const undecided = 1 - Math.abs(2 * leech.stall - 1);
    const { slow, fast } = GUSTS;
    const gusts = slow.size * wave(slow.hz * age, 2.1 * phase) + fast.size * wave(fast.hz * age, phase);
    this.stall = clamp(leech.stall + undecided * gusts, 0, 1);
    scratchDrive.lift = 0;
    scratchDrive.stall = this.stall;
    scratchDrive.flutter = leech.flutter;
    scratchDrive.limp = limp;
    scratchDrive.aws = aws;
    this.tail.step(dt, scratchDrive);
  }
}

/** All yarns of one boat. How they move depends on the seed, the frame times and the inputs alone. */
export class Telltales {
  /** Of the sail with the pairs as a whole. */
  readonly flow = makeFlow();
  readonly pairs: readonly Pair[];
  readonly leeches: readonly LeechYarn[];
  /** The starboard face is the one to windward. */
  starWind = true;
  /** How far the sail has collapsed in a tack, 0 to 1. */
  tackV = 0;
  private started = false;
  private age = 0;
  private tackHold = 0;
  private readonly setting: SailSetting = { trimErr: 0, noGo: 0, angle: 0, blanket: 0 };
  private readonly air: FlowInput = {
    aws: 0,
    trimErr: 0,
    irons: false,
    capsized: false,
    twa: 0,
    noGo: 0,
    tack: 0,
    pairOffset: 0,
    leechOffset: 0,
    blanket: 0,
  };

  constructor(
    seed: number,
    readonly place: Placement,
  ) {
    this.pairs = place.pairs.map(({ v }, i) => new Pair(7 * seed + 2 * i, v));
    this.leeches = place.leeches.map(({ v }, i) => new LeechYarn(7 * seed + 90 + i, v));
  }

  /** Moves on by a frame of `dt` seconds; without any nothing stirs. */
  update(dt: number, st: TellInput): void {
    const d = clamp(dt, 0, LONGEST);
    if (Math.abs(st.boom) > BOOM_OVER) this.starWind = st.boom < 0;
    this.feelTack(d, st);
    this.movePairs(d, st);
    this.moveLeeches(d, st);
    this.age += d;
  }

  private feelTack(d: number, { twa, awa, boom, noGo, irons, capsized }: TellInput): void {
    const size = Math.abs(twa);
    const isFilled = Math.abs(boom) > BOOM_OVER && boom < 0 === awa > 0;
    const flogs = size < noGo - TACK.inside || (!isFilled && size < noGo + TACK.outside);
    this.tackHold = flogs && !irons && !capsized ? TACK.hold : Math.max(0, this.tackHold - d);
    this.tackV = approach(this.tackV, this.tackHold > 0 ? 1 : 0, d / TACK.rise);
  }

  private movePairs(d: number, st: TellInput): void {
    const { air, flow, pairs, age } = this;
    const { trimErr, noGo, angle, blanket } = pairSail(this.place, st, this.setting);
    air.aws = st.aws;
    air.irons = st.irons;
    air.capsized = st.capsized;
    air.twa = st.twa;
    air.tack = this.tackV;
    air.trimErr = trimErr;
    air.noGo = noGo;
    air.blanket = blanket;
    air.pairOffset = air.leechOffset = 0;
    flowState(air, flow);

    const tooFar = Math.max(0, Math.abs(st.heel) - st.bestHeel - TOP.free);
    const heeled = Math.min(TOP.most, tooFar / TOP.per);
    const windward = this.starWind ? 1 : 0;
    const g = gravityAngle(st.heel, angle);
    const gn = gravityNormal(st.heel, angle);
    for (let i = 0; i < pairs.length; i++) {
      const pair = pairs[i]!;
      const isTop = pair.v > TOP.from;
      air.pairOffset = offsetAt(pair.v) + (isTop ? heeled : 0);
      flowState(air, pair.flow);
      if (isFirstSign(pair.flow) && flow.word === 'good') flow.word = 'luff';
      if (isTop && !pair.flow.limp) flick(pair.flow.windward, age, i);
      pair.rb = this.started ? approach(pair.rb, windward, d / ROLE_S) : windward;
      pair.s.g = pair.p.g = g;
      pair.s.gn = pair.p.gn = gn;
      pair.step(d, st.aws);
    }
    this.started = true;
  }

  private moveLeeches(d: number, st: TellInput): void {
    const { air, leeches, age } = this;
    air.trimErr = st.trimErr;
    air.noGo = st.noGo;
    air.blanket = air.pairOffset = 0;
    const g = gravityAngle(st.heel, st.boom);
    const gn = gravityNormal(st.heel, st.boom);
    for (let i = 0; i < leeches.length; i++) {
      const { tail, flow, v } = leeches[i]!;
      air.leechOffset = leechOffsetAt(v);
      flowState(air, flow);
      tail.g = g;
      tail.gn = gn;
      leeches[i]!.step(d, st.aws, age, i);
    }
  }
}

/** Where down points on the cloth of a heeled boat, as a yarn's angle. Degrees in, radians out. */
export function gravityAngle(heel: number, boom: number): number {
  return Math.atan2(-Math.cos(heel * DEG), Math.sin(boom * DEG) * Math.sin(heel * DEG));
}

/** How much of down points off the cloth to starboard, −1 to 1. */
export function gravityNormal(heel: number, boom: number): number {
  return Math.sin(heel * DEG) * Math.cos(boom * DEG);
}

function isFirstSign({ windward, luff }: Pair['flow']): boolean {
  return windward.lift > FIRST_SIGN.lift && luff < FIRST_SIGN.luff;
}

/** A yarn high up twitches now and then, though all is well. */
function flick(windward: Pair['flow']['windward'], age: number, i: number): void {
  if (windward.lift >= FLICK.below) return;
  windward.lift = Math.max(windward.lift, FLICK.size * Math.max(0, wave(FLICK.hz * age, 1.7 * i)) ** 12);
}

function wave(turns: number, phase: number): number {
  return Math.sin(2 * Math.PI * turns + phase);
}
