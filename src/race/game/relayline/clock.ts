const KEPT = 8;
const LONGEST_TRIP_MS = 10_000;

/** How far the relay's clock is from the page's, by the relay's quickest answer lately. */
export class RelayClock {
  /** The relay's clock less the page's, ms; null before the first answer. */
  offset: number | null = null;
  /** The shortest way there and back lately, ms. */
  rtt: number | null = null;
  private readonly samples: { rtt: number; offset: number }[] = [];

  /** The relay said `theirs` to a question of `asked`, heard `now`. */
  take(asked: number, theirs: number, now: number): void {
    const rtt = now - asked;
    if (!(rtt >= 0 && rtt < LONGEST_TRIP_MS)) return;
    this.samples.push({ rtt, offset: theirs - (asked + rtt / 2) });
    if (this.samples.length > KEPT) this.samples.shift();
    // The quicker the answer, the less the two ways can differ.
    const best = this.samples.reduce((best, one) => (one.rtt < best.rtt ? one : best));
    this.offset = best.offset;
    this.rtt = best.rtt;
  }
}
