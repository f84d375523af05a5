/** How long a hail stands over its boat, ms. */
export const HAIL_MS = 2200;
/** More hails at a time than this nobody reads. */
const MOST_AT_ONCE = 2;
/** Only one call is heard in this time, as several would drown one another, ms. */
const CALL_MS = 1000;

/** Keeps ten boats at a mark from shouting all at once: who comes first is heard. */
export class Hubbub {
  /** When each hail on the screen ends, by its boat. */
  private readonly until = new Map<string, number>();
  private quietAt = Number.NEGATIVE_INFINITY;
  private answered = { t: Number.NaN, metres: 0 };

  reset(): void {
    this.until.clear();
    this.quietAt = Number.NEGATIVE_INFINITY;
    this.answered.t = Number.NaN;
  }

  /** Whether a boat's hail is to be shown. */
  admits(id: string, now: number): boolean {
    for (const [boat, end] of this.until) if (end <= now) this.until.delete(boat);
    if (this.until.has(id) || this.until.size >= MOST_AT_ONCE) return false;
    this.until.set(id, now + HAIL_MS);
    return true;
  }

  /** Whether a hail that is shown is to be heard, too. */
  isAudible(now: number): boolean {
    if (now < this.quietAt) return false;
    this.quietAt = now + CALL_MS;
    return true;
  }

  /** All boats around answer a hail at the same race time; the nearest one's word counts. */
  isNearest(t: number, metres: number): boolean {
    const { answered } = this;
    if (t === answered.t && metres >= answered.metres) return false;
    answered.t = t;
    answered.metres = metres;
    return true;
  }
}
