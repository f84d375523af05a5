import { angDiff } from '#base/geo';
import { clamp } from '#base/numbers';
import type { JoltRow, Jump } from '../../service/recording';
import { overGround } from './ground';
import { HEEL_HZ, type Truth, type TruthManoeuvre, type TruthPhase, type TruthTrack } from './truth';

/** Heel is kept from this long before a jump's middle to this long after it. */
const HALF_WINDOW_S = 3;
/** A capsizing boat rolls from this long before it lies on its side to this long after. */
const CAPSIZE_S = { before: 0.9, after: 0.6 };
/** A phone tells no crossing from the noise of a boat that hardly moves. */
const SLOWEST_MPS = 0.8;

/** The crossings of each boat's crew, with the heel at 20 Hz that a phone measures about them. */
export function joltRows(truth: Truth, tracks: TruthTrack[]): JoltRow[] {
  return tracks
    .map((track) => {
      const moments = [
        ...truth.manoeuvres
          .filter(({ boat, t }) => boat === track.boat && isUnderWay(track, t - 2))
          .flatMap((manoeuvre) => crossing(track, manoeuvre)),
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

function crossing(track: TruthTrack, { kind, t, boomTo, crew }: TruthManoeuvre): Moment[] {
  if (!crew) return [];
  const heel = window(track, (crew[0] + crew[1]) / 2);
  const jump = {
    ...jumpAt(crew[0], crew[1], heel.h),
    kind,
    boom_from: boomTo === 1 ? 'port' : 'starboard',
    boom_to: boomTo === 1 ? 'starboard' : 'port',
    from_side: sideOf(heel.h[0]!),
    to_side: sideOf(heel.h.at(-1)!),
    turn_deg: turnAbout(track, t),
  } as const;
  return [{ jump, heel }];
}

/** A capsize: nobody crosses, but the boat rolls far over. */
function rollOver(track: TruthTrack, { from: t }: TruthPhase): Moment {
  const heel = window(track, t);
  const peak = largest(heel.h) / 10;
  return {
    jump: {
      ...jumpAt(t - CAPSIZE_S.before, t + CAPSIZE_S.after, heel.h),
      kind: 'roll',
      from_side: sideOf(heel.h[0]!),
      to_side: sideOf(peak),
      turn_deg: 0,
      heel_peak: peak,
    },
    heel,
  };
}

/** The heel about a moment, in tenths of a degree. */
function window({ heel }: TruthTrack, t: number): Moment['heel'] {
  const first = Math.round((t - HALF_WINDOW_S) * HEEL_HZ);
  const count = 2 * HALF_WINDOW_S * HEEL_HZ + 1;
  const h = Array.from({ length: count }, (_, i) =>
    Math.round(heel[clamp(first + i, 0, heel.length - 1)]! * 10),
  );
  return { t0_ms: (first * 1000) / HEEL_HZ, h };
}

function jumpAt(from: number, to: number, h: number[]): Pick<Jump, 't0_ms' | 't1_ms' | 'peak_rate_dps'> {
  const rates = h.slice(1).map((heel, i) => ((heel - h[i]!) / 10) * HEEL_HZ);
  return {
    t0_ms: Math.round(from * 1000),
    t1_ms: Math.round(to * 1000),
    peak_rate_dps: Math.round(largest(rates)),
  };
}

function largest(values: number[]): number {
  return values.reduce((most, value) => (Math.abs(value) > Math.abs(most) ? value : most), 0);
}

function isUnderWay(track: TruthTrack, t: number): boolean {
  return overGround(track, Math.max(0, Math.floor(t))).speed > SLOWEST_MPS;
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
