import { t } from '#texts/lang';
import type { Component } from '../laterparts';
import { byId } from './elements';

const SHOWN_MS = 5000;
const FADE_MS = 1000;

/** What a first visitor can do with the picture, for a moment. */
export function makeHelpLine(): Component {
  const line = byId('help');
  const write = () => {
    line.textContent = matchMedia('(pointer: coarse)').matches
      ? t('Drag to look around · tap a boat or its name to ride it')
      : t('Drag to look · wheel to zoom · click a boat or its name to ride it · 1–5 seats · space plays');
  };
  write();
  line.hidden = false;
  setTimeout(() => {
    line.classList.add('gone');
    setTimeout(() => {
      line.hidden = true;
    }, FADE_MS);
  }, SHOWN_MS);
  return { relang: write };
}
