/*
 * Wires the real input and the draggable card to bare elements, and writes what they report into
 * one list in the order it happens. Tests call `openHud` through `window` after loading the
 * script, then read the controls from `input`, the place from `card` and the reports from `heard`.
 * The elements must exist by then, since they are looked up without a check.
 */
import { FreeRoom } from '#base/freeroom';
import { makeDraggable } from '#race/cockpit/draggable';
import { Input, installTouchGuard } from '#race/cockpit/input';

/** The race screen's controls without a race. */
function openHud() {
  const byId = (id: string) => document.getElementById(id)!;
  const heard: unknown[] = [];
  installTouchGuard();
  const input = new Input(
    {
      touch: byId('touch'),
      steerPad: byId('steerPad'),
      sheetPad: byId('sheetPad'),
      hikeBtn: byId('hikeBtn'),
    },
    (action) => heard.push(action),
  );
  input.enabled = input.sailor = true;
  input.onLook = (dx, dy) => heard.push(['look', dx, dy]);
  input.onZoom = (factor) => heard.push(['zoom', factor]);
  byId('chip').addEventListener('click', () => heard.push('click'));
  const card = makeDraggable(byId('hud'), {
    key: 'place',
    top: () => 60,
    onTap: () => heard.push('tap'),
    onChange: (rect) => heard.push(rect ? 'dragged' : 'reset'),
  });
  byId('hud').dataset['covers'] = '';
  new FreeRoom({ picture: byId('touch'), least: { width: 0, height: 0 } }).divide(() => card.relayout());
  return { input, card, heard };
}

declare global {
  interface Window {
    openHud: typeof openHud;
    hud: ReturnType<typeof openHud>;
  }
}

window.openHud = openHud;
