import { mastShiftY } from '#views/seats';
import type { ReplayPage } from '../page';

const EVERY_MS = 500;
/** The least height of the clear band between the bars, px. */
const LEAST_BAND = 100;

let measuredAt = Number.NEGATIVE_INFINITY;

/** The mast seat looks down at the boat: its horizon belongs into the clear band between the page's bars. */
export function shiftForMast({ shift, cameras, mode, view }: ReplayPage, { now }: { now: number }): void {
  if (now - measuredAt < EVERY_MS) return;
  measuredAt = now;
  const isWanted = mode === '3d' && cameras.seat === 'mast' && shift.sheet.toY === 0;
  shift.setShare('mast', 0, isWanted ? bandShift(view.renderer.domElement) : 0);
}

function bandShift(canvas: HTMLElement): number {
  const { top: origin, height } = canvas.getBoundingClientRect();
  const tall = height || innerHeight;
  const top = Math.max(0, (boxOf('top')?.bottom ?? origin) - origin);
  const bars = [boxOf('seats'), boxOf('timeline')].map((box) => (box ? box.top - origin : tall));
  const bottom = Math.min(...bars);
  return Math.round(mastShiftY(tall, top, Math.max(top + LEAST_BAND, bottom)));
}

/** Where a bar stands; none while it is not on the page. */
function boxOf(id: string): DOMRect | undefined {
  const element = document.getElementById(id);
  const box = element?.hidden ? undefined : element?.getBoundingClientRect();
  return box?.height ? box : undefined;
}
