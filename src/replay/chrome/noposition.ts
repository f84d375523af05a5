import { t } from '#texts/lang';
import type { Component } from '../laterparts';
import type { ReplayPage } from '../page';
import { byId } from './elements';
import { timeText } from './times';

const EVERY_MS = 250;

let checkedAt = Number.NEGATIVE_INFINITY;
/** What the line says, so that it is written only when that changes. */
let said = '';

/** Taps on the line's times, and its language. */
export function makeNoPosition(page: ReplayPage): Component {
  byId('nopos').addEventListener('click', ({ target }) => {
    const time = (target as HTMLElement).dataset.t;
    if (time) page.timeline.seekTo(Number(time));
  });
  return {
    relang() {
      said = '';
    },
  };
}

/** Says when the viewer's boat was last and will next be seen, while it is nowhere. */
export function sayNoPosition({ fleet, my, clock, tracks }: ReplayPage, { now }: { now: number }): void {
  if (now - checkedAt < EVERY_MS) return;
  checkedAt = now;
  const isMissing = fleet.get(my.id)?.visible === false && !fleet.hidden.has(my.id);
  const line = byId('nopos');
  line.hidden = !isMissing;
  if (!isMissing) return;

  const { before, after } = tracks.gapAround(my.id, clock.t);
  const time = timeText(clock.t);
  const key = [my.id, time, before, after].join('|');
  if (key === said) return;
  said = key;
  line.replaceChildren(t('No position at {time}', { time }));
  if (before !== null) line.append(' — ', timeButton('last seen {time}', before));
  if (after !== null) line.append(' · ', timeButton('next {time}', after));
}

function timeButton(text: string, ms: number): HTMLElement {
  const button = document.createElement('button');
  button.type = 'button';
  button.dataset.t = String(ms);
  button.textContent = t(text, { time: timeText(ms) });
  return button;
}
