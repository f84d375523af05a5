/** A time of day as the viewer reads clocks. Beside the replay's own it needs no zone. */
export function timeOf(ms: number): string {
  return globalThis.TF?.time(ms, { sec: true, bare: true }) ?? '';
}

/** Minutes and seconds. */
export function lengthText(seconds: number): string {
  const whole = Math.max(0, Math.round(seconds));
  return `${Math.floor(whole / 60)}:${String(whole % 60).padStart(2, '0')}`;
}
