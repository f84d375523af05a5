import { make } from '#base/elements';
import { t } from '#texts/lang';
import type { Clip } from '../types';
import { worded } from './controls';
import { labelOf } from './edits';

/** A clip in one line: its number, when it began, how long it is and where it was filmed from. */
export function clipHead(clip: Clip, number: number | undefined, boat: string | null): HTMLElement {
  const badge = make('b', { title: t('Clip number, in time order'), textContent: String(number ?? '–') });
  const length = clip.dur_s > 0 && `${Math.round(clip.dur_s)} s`;
  const from = boat !== null && t('from {boat}', { boat });
  const text = [`🎥 ${labelOf(clip)}`, length, from].filter(Boolean).join(' · ');
  return make('div', { className: 'head' }, badge, make('span', {}, ...worded(text)));
}
