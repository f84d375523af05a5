import { byId } from '#base/elements';
import { Sheet } from '../chrome/sheets';
import type { ReplayPage } from '../page';

export function makeSheetShift(page: ReplayPage): void {
  Sheet.onCover = () => {
    page.components.tell('sheetChanged');
    shiftForSheet(page);
  };
}

/** Slides the picture to the middle of what an open sheet leaves free. */
export function shiftForSheet({ shift, view }: ReplayPage): void {
  const { left, right, bottom } = Sheet.cover();
  const canvas = view.renderer.domElement.getBoundingClientRect();
  const height = canvas.height || innerHeight;
  const top = Math.max(0, byId('top').getBoundingClientRect().bottom - canvas.top);
  // Right of the map may be a clip, which the sheet covers first.
  const beside = Number.parseFloat(document.documentElement.style.getPropertyValue('--vr')) || 0;
  const x = (left - Math.max(0, right - beside)) / 2;
  shift.setShare('sheet', x, bottom > 0 ? (top + height - bottom) / 2 - height / 2 : 0);
}
