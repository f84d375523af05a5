const NARROW_PX = 600;

/** A phone held upright, or a window as narrow. */
export function isNarrow(): boolean {
  return (innerWidth || screen.width) < NARROW_PX;
}
