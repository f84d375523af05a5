import { clamp, smooth } from '#base/numbers';

/** What a sailor reads off the yarns. */
export type FlowWord = 'good' | 'luff' | 'stall' | 'limp' | 'tack' | 'run';

/** What the air does to a sail at one place. All from 0 to 1; roles are those of a pair's yarns, whichever tack. */
export interface FlowState {
  /** `lift`: how far the yarn flicks up off streaming. `stall`: how far it droops. */
  windward: { lift: number; stall: number; flutter: number };
  leeward: { stall: number; flutter: number };
  /** Of a ribbon on the leech. */
  leech: { stall: number; flutter: number };
  /** How far the luff has collapsed. */
  luff: number;
  /** The yarns have no air to fly on. */
  limp: boolean;
  word: FlowWord;
}

/** Degrees but for `aws` (m/s) and shares from 0 to 1. */
export interface FlowInput {
  aws: number;
  /** Positive too loose. */
  trimErr: number;
  /** Stopped head to wind. */
  irons: boolean;
  capsized: boolean;
  twa: number;
  noGo: number;
  /** How far the boat is through a tack. */
  tack: number;
  /** What a place's height adds to the angle of attack, for a pair and for a leech ribbon. */
  pairOffset: number;
  leechOffset: number;
  /** How much of the sail's wind another sail takes. */
  blanket: number;
}

/** Apparent wind below which every yarn hangs, m/s. */
const LIMP_AWS = 0.8;

/** Where each thing begins and where it is complete; error of the angle of attack in degrees, positive too thin. */
const LIFT = [3, 9] as const;
const LUFF = [8, 15] as const;
const STALL = [-5, -13] as const;
const LEECH_STALL = [6, -6] as const;
/** True wind angles. */
const RUN = [108, 122] as const;

/** Degrees of error for each degree closer to the wind than `margin` off the no-go angle. */
const PINCHING = { margin: 6, gain: 1.5 };
/** A sail on a run stalls so far, and its yarns flutter so much. */
const RUNNING = { stall: 0.85, flutter: 0.5 };
/** A yarn flutters a little always, more in more wind, and by what else unsettles it. */
const FLUTTER = { least: 0.03, byWind: 0.1, wind: [1, 9], limp: 0.55, luff: 0.6 } as const;

export function makeFlow(): FlowState {
  return {
    windward: { lift: 0, stall: 0, flutter: 0 },
    leeward: { stall: 0, flutter: 0 },
    leech: { stall: 0, flutter: 0 },
    luff: 0,
    limp: false,
    word: 'good',
  };
}

/** Reads the air over a place on the sail. */
export function flowState(st: FlowInput, out: FlowState): FlowState {
  const { trimErr, tack, aws } = st;
  out.limp = st.irons || st.capsized || !(aws >= LIMP_AWS);
  if (out.limp || st.blanket > 0.5) return hang(out);

  const error = trimErr + pinchOf(st) + st.pairOffset;
  const down = share(RUN, Math.abs(st.twa));
  const calm = FLUTTER.least + FLUTTER.byWind * share(FLUTTER.wind, aws);
  const thin = share(LUFF, error);
  const fat = share(STALL, error);
  const unrest = Math.max(tack, RUNNING.flutter * down);
  const { windward, leeward, leech } = out;

  // Off the wind the luff tells nothing, and through the wind only that the boat is tacking.
  out.luff = Math.max(thin * (1 - down), tack);
  windward.lift = Math.max(share(LIFT, error) * (1 - down), tack);
  windward.stall = RUNNING.stall * down * (1 - tack);
  leeward.stall = Math.max(fat, RUNNING.stall * down) * (1 - tack);

  const shaken = calm + FLUTTER.luff * thin;
  windward.flutter = clamp(Math.max(shaken + 0.3 * smooth(5, 9, error) + 0.15 * fat, unrest), 0, 1);
  leeward.flutter = clamp(Math.max(shaken + 0.35 * fat, unrest), 0, 1);

  const isTacking = tack > 0.5;
  const closed = share(LEECH_STALL, trimErr + st.leechOffset);
  leech.stall = isTacking ? 0 : closed;
  leech.flutter = isTacking ? 1 : clamp(calm + 0.5 * smooth(5, 14, trimErr) + 0.25 * closed, 0, 1);

  out.word = wordFor(out, isTacking, down > 0.5);
  return out;
}

/** The error that sailing too close to the wind adds to any trim, degrees. */
export function pinchOf({ twa, noGo }: Pick<FlowInput, 'twa' | 'noGo'>): number {
  return PINCHING.gain * Math.max(0, noGo + PINCHING.margin - Math.abs(twa));
}

function share([from, to]: readonly [number, number], value: number): number {
  return smooth(from, to, value);
}

function hang(out: FlowState): FlowState {
  const { windward, leeward, leech } = out;
  windward.lift = windward.stall = leeward.stall = leech.stall = out.luff = 0;
  windward.flutter = leeward.flutter = leech.flutter = FLUTTER.limp;
  // A sail in another one's lee is no trouble of its own.
  out.word = out.limp ? 'limp' : 'run';
  out.limp = true;
  return out;
}

function wordFor({ luff, windward, leeward }: FlowState, isTacking: boolean, isRunning: boolean): FlowWord {
  if (isTacking) return 'tack';
  if (isRunning) return 'run';
  if (luff > 0.25 || windward.lift > 0.5) return 'luff';
  return leeward.stall > 0.25 ? 'stall' : 'good';
}
