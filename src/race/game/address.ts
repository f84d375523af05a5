/** What the page's address asks for. Preferences in it are read with the others. */
export interface Address {
  /** The address's whole query, for components with keys of their own. */
  readonly keys: URLSearchParams;
  /** Inside the Android app. */
  readonly app: boolean;
  /** Start a race at once. */
  readonly go: boolean;
  /** The seed of solo races. */
  readonly seed: number | null;
  /** Whether the first race begins with the lesson; null leaves it to the player's past. */
  readonly learn: boolean | null;
  /** A recorded session to open. */
  readonly session: string;
  /** The moment of it to start from, epoch ms. */
  readonly at: number | null;
  /** The code of a live room to join, not checked yet. */
  readonly room: string;
  /** "0" or "1": the guide arrow, until the player switches it. */
  guide: string | null;
}

export function readAddress(query: string): Address {
  const keys = new URLSearchParams(query);
  const seed = keys.get('seed') ?? '';
  return {
    keys,
    app: keys.get('app') === '1',
    go: keys.get('go') === '1',
    seed: /^\d+$/.test(seed) ? Number(BigInt.asUintN(32, BigInt(seed))) : null,
    learn: { '0': false, '1': true }[keys.get('learn') ?? ''] ?? null,
    session: keys.get('session') ?? '',
    at: Number(keys.get('at')) || null,
    room: (keys.get('room') ?? '').toUpperCase(),
    guide: keys.get('guide'),
  };
}
