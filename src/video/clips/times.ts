/** A time of day as the viewer reads clocks, without its zone: it stands near the replay's clock, which names that. */
export function timeOf(ms: number): string {
  return globalThis.TF?.time(ms, { sec: true, bare: true }) ?? '';
}

/** The same with its zone, for what is compared with other clocks. */
export function timeInZone(ms: number): string {
  return globalThis.TF?.time(ms, { sec: true }) ?? '';
}
