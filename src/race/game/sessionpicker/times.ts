/** Moments of a recording as the player likes them, `bare` without the zone; in UTC where the time display is missing. */
export function momentText(ms: number, { sec = false, bare = false } = {}): string {
  return globalThis.TF?.time(ms, { sec, bare }) ?? new Date(ms).toISOString().slice(11, sec ? 19 : 16);
}
