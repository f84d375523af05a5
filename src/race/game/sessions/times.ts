/** Moments of a recording as the player likes them; in UTC where the time display is missing. */
export function momentText(ms: number, { sec = false } = {}): string {
  return globalThis.TF?.time(ms, { sec }) ?? new Date(ms).toISOString().slice(11, sec ? 19 : 16);
}
