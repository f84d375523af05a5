import { angDiff, clamp } from '#base/geo';
import type { JoltRow, Jump } from '../../service/recording';
import type { Truth, TruthManoeuvre, TruthPhase, TruthTrack } from './truth';

const STEP_MS = 50;
/** Heel is kept from this long before a jump's middle to this long after it. */
const HALF_WINDOW_S = 3;
/** A crossing of the crew, and of a capsizing boat, from its start to its end. */
const JUMP_S = 0.7;
const CAPSIZE_S = 1.8;
const SLOWEST_MPS = 0.8;

/** The crossings of each boat's crew, with the heel at 20 Hz that a phone measures about them. */
export function joltRows(truth: Truth, tracks: TruthTrack[]): JoltRow[] {
  return tracks
    .map((track) => {
      const moments = [
        ...truth.manoeuvres
          .filter(({ boat, t }) => boat === track.boat && track.speed[Math.floor(t) - 2]! > SLOWEST_MPS)
          .map((manoeuvre) => crossing(track, manoeuvre)),
        ...truth.phases
          .filter(({ boat, kind }) => boat === track.boat && kind === 'capsized')
          .map((phase) => rollOver(track, phase)),
      ].sort((a, b) => a.jump.t0_ms - b.jump.t0_ms);
      return {
        boat: track.boat,
        jumps: moments.map(({ jump }) => jump),
        heel20: moments.map(({ heel }) => heel),
      };
    })
    .filter(({ jumps }) => jumps.length > 0);
}

interface Moment {
  jump: Jump;
  heel: JoltRow['heel20'][number];
}

function crossing(track: TruthTrack, { kind, t, boomTo }: TruthManoeuvre): Moment {
  const before = heelOf(track, t - 2.5);
  const after = heelOf(track, t + 3.5);
  const heel = window(t, (at) => heelOf(track, at) + crewRoll(at - t, kind, boomTo));
  return {
    jump: {
      ...jumpAt(t, JUMP_S, heel.h),
      kind,
      boom_from: boomTo === 1 ? 'port' : 'starboard',
      boom_to: boomTo === 1 ? 'starboard' : 'port',
      from_side: sideOf(before),
      to_side: sideOf(after),
      turn_deg: turnAbout(track, t),
    },
    heel,
  };
}

/** A capsize: nobody crosses, but the boat rolls far over. */
function rollOver(track: TruthTrack, { from }: TruthPhase): Moment {
  const t = from + CAPSIZE_S / 2;
  const heel = window(t, (at) => heelOf(track, at));
  const peak = heel.h.reduce((most, one) => (Math.abs(one) > Math.abs(most) ? one : most), 0) / 10;
  return {
    jump: {
      ...jumpAt(t, CAPSIZE_S, heel.h),
      kind: 'roll',
      from_side: sideOf(heelOf(track, from - 2)),
      to_side: sideOf(peak),
      turn_deg: 0,
      heel_peak: peak,
    },
    heel,
  };
}

/** The crew's weight rolls the boat over its old side, then pulls it back from the new one. */
function crewRoll(since: number, kind: 'tack' | 'gybe', boomTo: 1 | -1): number {
  const strength = kind === 'tack' ? 9 : 6;
  const bump = (middle: number, width: number) => Math.exp(-(((since - middle) / width) ** 2));
  return boomTo * strength * (bump(0.45, 0.38) - bump(-0.4, 0.45)) + 0.5 * Math.sin(since * 7.1);
}

function window(t: number, heelAt: (at: number) => number): Moment['heel'] {
  const start = Math.round((t - HALF_WINDOW_S) * 1000);
  const count = (2 * HALF_WINDOW_S * 1000) / STEP_MS + 1;
  const h = Array.from({ length: count }, (_, i) => Math.round(heelAt((start + i * STEP_MS) / 1000) * 10));
  return { t0_ms: start, h };
}

function jumpAt(t: number, seconds: number, h: number[]): Pick<Jump, 't0_ms' | 't1_ms' | 'peak_rate_dps'> {
  const rates = h.slice(1).map((heel, i) => ((heel - h[i]!) / 10) * (1000 / STEP_MS));
  const peak = rates.reduce((most, rate) => (Math.abs(rate) > Math.abs(most) ? rate : most), 0);
  return {
    t0_ms: Math.round((t - seconds / 2) * 1000),
    t1_ms: Math.round((t + seconds / 2) * 1000),
    peak_rate_dps: Math.round(peak),
  };
}

/** The heel between the whole seconds of a track. */
function heelOf({ heel }: TruthTrack, t: number): number {
  const at = clamp(t, 0, heel.length - 1);
  const before = Math.floor(at);
  const after = Math.min(before + 1, heel.length - 1);
  return heel[before]! + (heel[after]! - heel[before]!) * (at - before);
}

/** How far the boat turned about a moment, summed up so that a turn of more than 180° keeps its sign. */
function turnAbout({ heading }: TruthTrack, t: number): number {
  let turned = 0;
  for (let s = Math.max(1, Math.floor(t) - 4); s <= Math.min(heading.length - 1, t + 5); s++) {
    turned += angDiff(heading[s - 1]!, heading[s]!);
  }
  return Math.round(turned);
}

function sideOf(heel: number): 'port' | 'starboard' {
  return heel < 0 ? 'port' : 'starboard';
}
