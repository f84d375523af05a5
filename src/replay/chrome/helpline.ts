/*
 * Shows a line of hints for five seconds, then lets it fade for one more and hides it. Its words
 * depend on the mode and the kind of pointer, and are written again when the mode or the language
 * changes. If the 3D tip appears, there is no line and no component.
 */
import { byId } from '#base/elements';
import { t } from '#texts/lang';
import { showTip3d } from '../camera/tip3d';
import type { Component } from '../component';
import type { ReplayPage } from '../page';

const SHOWN_MS = 5000;
const FADE_MS = 1000;

/** What a first visitor can do with the picture, for a moment. */
export function makeHelpLine(page: ReplayPage): Component | undefined {
  if (showTip3d(page)) return undefined;
  const line = byId('help');
  const write = () => {
    line.textContent = helpText(page.mode === '2d', matchMedia('(pointer: coarse)').matches);
  };
  write();
  line.hidden = false;
  setTimeout(() => {
    line.classList.add('gone');
    // Hiding the line at once would cut the fade short.
    setTimeout(() => {
      line.hidden = true;
    }, FADE_MS);
  }, SHOWN_MS);
  return { relang: write, modeChanged: write };
}

function helpText(isMap: boolean, isTouch: boolean): string {
  if (isMap) {
    return isTouch
      ? t('Drag to move the map · pinch to zoom')
      : t('Drag to move the map · wheel to zoom · space plays');
  }
  return isTouch
    ? t('Drag to look around · tap a boat or its name to ride it')
    : t('Drag to look · wheel to zoom · click a boat or its name to ride it · 1–5 seats · space plays');
}
