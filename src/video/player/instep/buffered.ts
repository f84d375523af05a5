/** What a video element has of its file: its own list, or one like it. Seconds. */
export type Ranges = Pick<TimeRanges, 'length' | 'start' | 'end'>;

/** Browsers begin the first range a frame late. */
const EARLY = 0.1;
const SLACK = 0.5;

/** Whether a second is buffered; yes, too, where the list isn't known (null). */
export function inBuffered(ranges: Ranges | null, second: number, slack = SLACK): boolean {
  if (!ranges) return true;
  for (let i = 0; i < ranges.length; i++) {
    if (ranges.start(i) - EARLY <= second && second <= ranges.end(i) + slack) return true;
  }
  return false;
}

/** Seconds that can be played from a second on. */
export function bufferedAhead(ranges: Ranges, second: number): number {
  for (let i = 0; i < ranges.length; i++) {
    if (ranges.start(i) - EARLY <= second && second <= ranges.end(i)) return ranges.end(i) - second;
  }
  return 0;
}

/** The share of a file `length` seconds long, 0 to 1. */
export function bufferedShare(ranges: Ranges, length: number): number {
  if (!(length > 0)) return 0;
  let sum = 0;
  for (let i = 0; i < ranges.length; i++) {
    sum += Math.max(0, Math.min(ranges.end(i), length) - Math.max(0, ranges.start(i)));
  }
  return Math.min(1, sum / length);
}
