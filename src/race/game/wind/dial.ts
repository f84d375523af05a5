import { make } from '#base/elements';
import { wrap360 } from '#base/geo';
import { bearing } from '#race/sim/angles';
import { t } from '#texts/strings';

/** Degrees: as fine as a finger can point. */
const STEP = 5;
const KEYS: Readonly<Record<string, number>> = {
  ArrowRight: STEP,
  ArrowUp: STEP,
  ArrowLeft: -STEP,
  ArrowDown: -STEP,
};

/** A compass whose arrow is dragged to where the wind comes from; null is the venue's usual direction. `onPick` hears of
 *  the direction that the finger has left it at. */
export function windDial(dir: number | null, onPick: (dir: number) => void): HTMLElement {
  const arrow = make('i');
  const label = make('span');
  const letters = ['N', 'E', 'S', 'W'].map((textContent) => make('b', { textContent }));
  const dial = make('div', { className: 'wind-dial', role: 'slider', tabIndex: 0 }, ...letters, arrow, label);
  dial.ariaLabel = t('envDir');
  dial.ariaValueMin = '0';
  dial.ariaValueMax = String(360 - STEP);

  function show(): void {
    arrow.style.transform = `rotate(${dir ?? 0}deg)`;
    dial.classList.toggle('usual', dir === null);
    label.textContent = dir === null ? t('envUsual') : `${t('envFrom')} ${Math.round(dir)}°`;
    dial.ariaValueNow = String(dir ?? 0);
    dial.ariaValueText = label.textContent;
  }

  function point({ clientX, clientY }: PointerEvent): void {
    const { left, top, width, height } = dial.getBoundingClientRect();
    const towards = bearing(clientX - left - width / 2, clientY - top - height / 2);
    dir = wrap360(STEP * Math.round(towards / STEP));
    show();
  }

  dial.addEventListener('pointerdown', (event) => {
    dial.setPointerCapture(event.pointerId);
    point(event);
  });
  dial.addEventListener('pointermove', (event) => {
    if (dial.hasPointerCapture(event.pointerId)) point(event);
  });
  dial.addEventListener('lostpointercapture', () => onPick(dir!));
  dial.addEventListener('keydown', (event) => {
    const turn = KEYS[event.key];
    if (!turn) return;
    event.preventDefault();
    onPick(wrap360((dir ?? 0) + turn));
  });
  show();
  return dial;
}
