import type { TrackSample } from '#session/types';

const WINDOW_MS = 120_000;
const BIN_MS = 10_000;
/** A longer step between two samples is a hole, ms. */
const HOLE_MS = 300_000;
/** Slower boats drift or lie ashore, m/s. */
const SAILING_MPS = 0.5;
/** A window must be busier by more than rounding, m. */
const LEAST_GAIN = 1e-9;

/** Where the two minutes start in which the fleet sailed the most metres together; null when nobody moved. */
export function busiestWindow(
  tracks: Iterable<readonly TrackSample[]>,
  start: number,
  end: number,
): number | null {
  if (!(end > start)) return null;
  const metres = new Float64Array(Math.ceil((end - start) / BIN_MS));
  for (const samples of tracks) addTrack(metres, samples, start, end);

  const width = Math.min(WINDOW_MS / BIN_MS, metres.length);
  let sum = 0;
  let most = 0;
  let first: number | null = null;
  for (let bin = 0; bin < metres.length; bin++) {
    sum += metres[bin]! - (metres[bin - width] ?? 0);
    if (bin < width - 1 || sum <= most + LEAST_GAIN) continue;
    most = sum;
    first = bin - width + 1;
  }
  return first === null ? null : start + first * BIN_MS;
}

function addTrack(metres: Float64Array, samples: readonly TrackSample[], start: number, end: number): void {
  for (let i = 1; i < samples.length; i++) {
    const a = samples[i - 1]!;
    const b = samples[i]!;
    const length = b.t - a.t;
    if (!(length > 0) || length > HOLE_MS || a.sog === null || b.sog === null) continue;
    const speed = (a.sog + b.sog) / 2;
    if (speed < SAILING_MPS) continue;
    const until = Math.min(b.t, end);
    for (let t = Math.max(a.t, start); t < until; ) {
      const bin = Math.floor((t - start) / BIN_MS);
      const next = Math.min(start + (bin + 1) * BIN_MS, until);
      metres[bin]! += (speed * (next - t)) / 1000;
      t = next;
    }
  }
}
