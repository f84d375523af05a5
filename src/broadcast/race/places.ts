/** A clock that moves by more between two notes was moved by hand, ms. */
const JUMP_MS = { back: 2000, forward: 60_000 };

type Change = readonly [t: number, rank: number];

/** Places won and lost in the last half minute. */
export class PlaceHistory {
  /** Each boat's changes of rank, oldest first; the first is the rank it had when the window began. */
  readonly h = new Map<string, Change[]>();
  lastT: number | null = null;

  /** `win`: how far back it looks, ms. */
  constructor(readonly win = 30_000) {}

  /** The ranks by boat at a moment. */
  note(ranks: Map<string, number> | Readonly<Record<string, number>>, t: number): void {
    const { h, lastT } = this;
    if (lastT !== null && (t < lastT - JUMP_MS.back || t - lastT > JUMP_MS.forward)) h.clear();
    this.lastT = t;
    for (const [id, rank] of ranks instanceof Map ? ranks : Object.entries(ranks)) {
      if (!(rank > 0)) continue;
      const changes = h.get(id) ?? [];
      h.set(id, changes);
      if (changes.at(-1)?.[1] !== rank) changes.push([t, rank]);
      while (changes.length > 1 && changes[1]![0] <= t - this.win) changes.shift();
    }
  }

  /** Places won since the window began, negative for places lost. */
  delta(id: string, t: number): number {
    const changes = this.h.get(id);
    if (!changes || changes.length < 2) return 0;
    let before = changes[0]![1];
    for (const [at, rank] of changes) if (at <= t - this.win) before = rank;
    return before - changes.at(-1)![1];
  }
}
