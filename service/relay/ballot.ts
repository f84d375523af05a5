import type { CourseMessage } from '#race/wire/course';

/** Finds the one course of a race among those that the players' screens laid. */
export class Ballot {
  private readonly told = new Map<number, string>();
  private chosen: string | null = null;

  /** Only a screen's first word counts. */
  add(id: number, { fmt, laps, side, r, pin, boat, w, g1, g2 }: CourseMessage): void {
    if (!this.told.has(id)) this.told.set(id, JSON.stringify({ fmt, laps, side, r, pin, boat, w, g1, g2 }));
  }

  /** The host's course, or else what most have; chosen once. Null while nobody has told any. */
  choose(host: number | null): CourseMessage | null {
    this.chosen ??= this.told.get(host ?? 0) ?? mostFrequent([...this.told.values()]);
    return this.chosen && JSON.parse(this.chosen);
  }

  /** Takes out those who have another course than the chosen one. */
  takeStrays(): number[] {
    const strays = [...this.told].filter(([, course]) => course !== this.chosen).map(([id]) => id);
    for (const id of strays) this.told.delete(id);
    return strays;
  }
}

/** Of equals the first. */
function mostFrequent(values: readonly string[]): string | null {
  const count = (value: string) => values.filter((other) => other === value).length;
  return values.reduce<string | null>((best, one) => (best && count(best) >= count(one) ? best : one), null);
}
