/** A time of day as the viewer reads clocks. Beside the replay's own it needs no zone. */
export function timeOf(ms: number): string {
  return globalThis.TF?.time(ms, { sec: true, bare: true }) ?? '';
}

/** The same with its zone, for what is compared with other clocks. */
export function timeInZone(ms: number): string {
  return globalThis.TF?.time(ms, { sec: true }) ?? '';
}
