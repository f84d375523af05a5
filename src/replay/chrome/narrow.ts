const NARROW_PX = 600;

/** A phone held upright, or a window as narrow. */
export function isNarrow(): boolean {
  return (innerWidth || screen.width) < NARROW_PX;
}

/** What draws with less, to stay fluent. */
export function isPhone(): boolean {
  return matchMedia('(pointer: coarse)').matches || isNarrow();
}
