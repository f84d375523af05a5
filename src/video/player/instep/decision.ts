import { clamp } from '#base/numbers';
import { inBuffered, type Ranges } from './buffered';

/** Where clock and video element stand. Seconds are the clip's. */
export interface SyncInput {
  /** The replay's clock, epoch ms. */
  tClock: number;
  playing: boolean;
  speed: number;
  /** The clip's first frame, epoch ms. */
  t0: number;
  durS: number;
  vTime: number;
  vSeeking: boolean;
  /** Since the element was last moved. */
  sinceSeekMs: number;
  /** The element's ready state, 0 to 4. */
  vReady: number;
  /** Null: not known. */
  buffered: Ranges | null;
  /** How long the clock has been held, and how long of it nothing came. */
  holdMs: number;
  stallMs: number;
  /** The viewer moved the clock, and the element has not followed yet. */
  scrub: boolean;
  /** The second at which an element that gave up waits for the clock. */
  park: number | null;
  sinceParkMs: number;
  /** The clock was held in the frame before. */
  holding: boolean;
  aheadS: number;
  /** The element is paused, or the clock may not follow it. */
  vPaused: boolean;
  vEnd: boolean;
  /** It claims to play, but stands still. */
  vStuck: boolean;
  /** It has only just been started. */
  settling: boolean;
}

/** `outside`: the clock isn't in the clip. `slow`: the clock is too fast for a video. `sync`: the element follows the
 *  clock. `follow`: it plays in step, and the clock goes by it. `behind`: it gave up, and waits ahead of the clock. */
type SyncMode = 'outside' | 'slow' | 'sync' | 'follow' | 'behind';

/** What the element and the clock are to do now. */
export interface SyncVerdict {
  mode: SyncMode;
  playVideo: boolean;
  rate: number;
  /** The second to move the element to. */
  seek: number | null;
  /** The clock must not advance. */
  hold: boolean;
  loading: boolean;
  /** To be handed back with the next frame's input. */
  park: number | null;
}

export const MAX_RATE = 4;
/** How far element and clock may be apart, seconds. */
export const DRIFT_PLAYING = 0.25;

const MIN_RATE = 0.25;
const DRIFT_PAUSED = 0.12;
/** An element that plays is moved only when it is farther off than this, seconds at speed 1. */
const DRIFT_SEEK = 1;
/** A held element fills where it stands, unless the clock jumped this far, seconds. */
const DRIFT_BIG = 3;

/** Ready states of a video element. */
const HAS_FRAME = 2;
const HAS_FUTURE = 3;
const HAS_ENOUGH = 4;

/** The least time between two moves of the element, ms: while the clock plays, is paused, is dragged. */
const MOVE_GAP_MS = 1000;
const STILL_GAP_MS = 250;
const SCRUB_GAP_MS = 200;

/** No video may hold the clock longer: without any progress, and in all. */
const HOLD_GIVEUP_MS = 8000;
const HOLD_MAX_MS = 20_000;
/** So much must be buffered ahead before a held clock goes on, seconds at speed 1; near the clip's end, the rest of it
 *  but for `RESUME_END`. */
const RESUME_AHEAD = 2;
const RESUME_END = 0.1;

/** How far ahead of the clock an element waits that gave up, seconds at speed 1. */
const PARK_LEAD = 6;
const PARK_REACHED = 0.15;
const PARK_PASSED = 0.5;
const PARK_AGAIN_MS = 12_000;

/** Made for every frame while a clip is open: it writes into the caller's record. */
export function syncDecision(input: SyncInput, result: SyncVerdict): SyncVerdict {
  const { playing, speed, durS, vTime } = input;
  const second = (input.tClock - input.t0) / 1000;
  if (second < 0 || second > durS) return decide(result, 'outside', false, 1);
  if (playing && speed > MAX_RATE) return decide(result, 'slow', false, 1);

  const rate = clamp(speed || 1, MIN_RATE, MAX_RATE);
  const drift = Math.abs(vTime - second);
  const isOff = drift > (playing ? DRIFT_PLAYING : DRIFT_PAUSED);
  const isStarved = starved(input, rate);
  decide(result, 'sync', playing, rate);
  if (input.scrub) return followScrub(input, result, second, isOff, isStarved);
  if (!playing) {
    if (isOff && !input.vSeeking && input.sinceSeekMs >= STILL_GAP_MS) result.seek = second;
    result.loading = input.vReady < HAS_FRAME || input.vSeeking;
    return result;
  }
  if (input.park !== null && (isStarved || second < input.park - PARK_REACHED)) {
    return waitAtPark(input, input.park, result, second);
  }
  if (isStarved) return hold(input, result, second, drift);

  const mayMove = input.sinceSeekMs >= MOVE_GAP_MS;
  if (!input.vPaused) {
    if (drift >= DRIFT_SEEK * Math.max(1, speed)) {
      if (mayMove) result.seek = second;
      return result;
    }
    if (input.settling) return result;
    if (rate === speed && !input.vEnd && !input.vStuck) {
      result.mode = 'follow';
      return result;
    }
  }
  if (mayMove && isOff) result.seek = second;
  return result;
}

function decide(result: SyncVerdict, mode: SyncMode, playVideo: boolean, rate: number): SyncVerdict {
  result.mode = mode;
  result.playVideo = playVideo;
  result.rate = rate;
  result.seek = null;
  result.hold = false;
  result.loading = false;
  result.park = null;
  return result;
}

/** Once the clock is held, it takes more to let it go than it took to hold it. */
function starved(input: SyncInput, rate: number): boolean {
  const { playing, vSeeking, vReady, holding, aheadS, durS, vTime } = input;
  if (vSeeking || vReady < (playing ? HAS_FUTURE : HAS_FRAME)) return true;
  const goal = Math.min(RESUME_AHEAD * rate, Math.max(0, durS - vTime - RESUME_END));
  return playing && holding && vReady < HAS_ENOUGH && aheadS < goal;
}

function followScrub(
  { playing, sinceSeekMs, buffered }: SyncInput,
  result: SyncVerdict,
  second: number,
  isOff: boolean,
  isStarved: boolean,
): SyncVerdict {
  if (isOff && sinceSeekMs >= SCRUB_GAP_MS) result.seek = second;
  const lacksData = isStarved || (result.seek !== null && !inBuffered(buffered, second, 0));
  result.hold = playing && lacksData;
  result.loading = lacksData;
  result.playVideo = playing && !result.hold;
  return result;
}

function waitAtPark(input: SyncInput, park: number, result: SyncVerdict, second: number): SyncVerdict {
  if (second > park + PARK_PASSED && input.sinceParkMs >= PARK_AGAIN_MS) return giveUp(input, result, second);
  decide(result, 'behind', false, result.rate).park = park;
  return result;
}

function giveUp({ durS }: SyncInput, result: SyncVerdict, second: number): SyncVerdict {
  const park = Math.min(durS, second + PARK_LEAD * result.rate);
  decide(result, 'behind', false, result.rate);
  result.park = park;
  result.seek = park;
  return result;
}

/** Element and clock wait for data, to start together. */
function hold(input: SyncInput, result: SyncVerdict, second: number, drift: number): SyncVerdict {
  if (input.stallMs >= HOLD_GIVEUP_MS || input.holdMs >= HOLD_MAX_MS) return giveUp(input, result, second);
  result.hold = true;
  result.loading = true;
  result.playVideo = false;
  const mayMove = !input.vSeeking && input.sinceSeekMs >= MOVE_GAP_MS;
  if (mayMove && drift > DRIFT_BIG && !inBuffered(input.buffered, second)) result.seek = second;
  return result;
}
