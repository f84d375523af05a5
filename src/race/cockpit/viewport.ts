/** CSS px of the visible window. Either measure may read 0 inside another app. */
export function viewportWidth(): number {
  return document.documentElement.clientWidth || innerWidth;
}

export function viewportHeight(): number {
  return innerHeight || document.documentElement.clientHeight;
}
