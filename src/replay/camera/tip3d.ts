import { byId } from '#base/elements';
import { clamp } from '#base/numbers';
import { readStored, writeStored } from '#base/storage';
import { t } from '#texts/lang';
import type { ReplayPage } from '../page';

const SEEN_KEY = 've3d.tip3d';
const SHOWN_MS = 5000;
const FADE_MS = 400;
/** px */
const EDGE = 8;
const BELOW = 10;

/** Points a first visitor of the map at the 3D view; false where there is no need. */
export function showTip3d(page: ReplayPage): boolean {
  if (page.mode !== '2d' || readStored(SEEN_KEY) === '1') return false;
  const button = byId('mode').querySelector<HTMLElement>('[data-mode="3d"]')!;
  const { left, width, bottom } = button.getBoundingClientRect();
  if (!width) return false;

  // Where nothing can be stored, the tip would come back every time.
  if (!writeStored(SEEN_KEY, '1')) return false;
  const tip = byId('tip3d');
  tip.textContent = t('Try the 3D view');
  tip.hidden = false;
  const middle = left + width / 2;
  const from = clamp(middle - tip.offsetWidth / 2, EDGE, innerWidth - tip.offsetWidth - EDGE);
  tip.style.left = `${from}px`;
  tip.style.top = `${bottom + BELOW}px`;
  tip.style.setProperty('--ax', `${middle - from}px`);

  const close = () => {
    clearTimeout(timer);
    tip.classList.add('gone');
    setTimeout(() => {
      tip.hidden = true;
    }, FADE_MS);
  };
  const timer = setTimeout(close, SHOWN_MS);
  for (const element of [tip, button]) element.addEventListener('click', close, { once: true });
  return true;
}
