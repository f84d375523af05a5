import { make } from '#base/elements';
import { clamp } from '#base/numbers';
import { viewportHeight, viewportWidth } from '../viewport';

/** Px that a notch, round corners and the system's own gestures take from each side. */
interface Insets {
  t: number;
  r: number;
  b: number;
  l: number;
}

/** The part of the window where a piece may stand, px, and the window's size. */
interface Bounds {
  x0: number;
  y0: number;
  x1: number;
  y1: number;
  vw: number;
  vh: number;
}

const LEAST_GAP = 4;
const SIDES = ['top', 'right', 'bottom', 'left'] as const;

let probe: HTMLElement | null = null;

/** `top` tells how high a piece may go, px from the window's top. */
export function bounds(top?: (() => number) | null): Bounds {
  const { t, r, b, l } = insets();
  const vw = viewportWidth();
  const vh = viewportHeight();
  return {
    x0: Math.max(LEAST_GAP, l),
    y0: Math.max(LEAST_GAP, t, top?.() ?? 0),
    x1: vw - Math.max(LEAST_GAP, r),
    y1: vh - Math.max(LEAST_GAP, b),
    vw,
    vh,
  };
}

export function insets(): Insets {
  probe ??= makeProbe();
  const { paddingTop, paddingRight, paddingBottom, paddingLeft } = getComputedStyle(probe);
  const [t, r, b, l] = [paddingTop, paddingRight, paddingBottom, paddingLeft].map(pixels);
  return { t: t!, r: r!, b: b!, l: l! };
}

/** Where a piece has to stand to lie within bounds; one that is larger begins at their start. */
export function within(
  { x0, y0, x1, y1 }: Bounds,
  size: { width: number; height: number },
  left: number,
  top: number,
): [left: number, top: number] {
  return [clamp(left, x0, Math.max(x0, x1 - size.width)), clamp(top, y0, Math.max(y0, y1 - size.height))];
}

/** Only a style can read the device's insets. */
function makeProbe(): HTMLElement {
  const element = make('div', { ariaHidden: 'true' });
  const padding = SIDES.map((side) => `env(safe-area-inset-${side}, 0px)`).join(' ');
  element.style.cssText = `position: fixed; width: 0; height: 0; visibility: hidden; padding: ${padding}`;
  document.body.append(element);
  return element;
}

function pixels(value: string): number {
  return Number.parseFloat(value) || 0;
}
