/** A time of day in the viewer's zone and clock; UTC where the time display is missing. */
export function timeText(ms: number, { sec = false } = {}): string {
  const display = globalThis.TF;
  if (display) return display.time(ms, { sec, bare: true });
  return new Date(ms).toISOString().slice(11, sec ? 19 : 16);
}
