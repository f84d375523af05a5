/*
 * Shows a line while the viewer's boat has no position, with buttons that seek to the last and the
 * next moment it has one. `show` looks at most four times a second and passes on what the line
 * said before, so that `write` can leave an unchanged line alone. `relang` empties that key, which
 * forces new words.
 */
import { byId } from '#base/elements';
import { t } from '#texts/lang';
import { timeText } from '#texts/timetext';
import type { Component } from '../component';
import type { ReplayPage } from '../page';

const EVERY_MS = 250;

/** Says when the viewer's boat was last and will next be seen, while it is nowhere. */
export function makeNoPosition(page: ReplayPage): Component {
  const line = byId('nopos');
  line.addEventListener('click', ({ target }) => {
    const time = (target as HTMLElement).dataset.t;
    // `data-t` is text, so a time of 0 is '0', which is truthy and still seeks.
    if (time) page.timeline.seekTo(Number(time));
  });

  let checkedAt = Number.NEGATIVE_INFINITY;
  /** What the line says, so that it is written only when that changes. */
  let said = '';
  return {
    relang() {
      said = '';
    },
    show({ now }) {
      if (now - checkedAt < EVERY_MS) return;
      checkedAt = now;
      said = write(line, page, said);
    },
  };
}

function write(line: HTMLElement, { fleet, my, clock, tracks }: ReplayPage, said: string): string {
  // A boat the fleet does not know gives undefined, not false, and does not count as missing; nor
  // does one that is hidden on purpose.
  const isMissing = fleet.get(my.id)?.visible === false && !fleet.hidden.has(my.id);
  if (line.hidden === isMissing) line.hidden = !isMissing;
  if (!isMissing) return said;

  const { before, after } = tracks.gapAround(my.id, clock.t);
  const time = timeText(clock.t);
  // Holds the time as text, so the line is not rewritten for a change that the words would not
  // show.
  const key = [my.id, time, before, after].join('|');
  if (key === said) return said;
  line.replaceChildren(t('No position at {time}', { time }));
  if (before !== null)
    line.append(' — ', timeButton(t('last seen {time}', { time: timeText(before) }), before));
  if (after !== null) line.append(' · ', timeButton(t('next {time}', { time: timeText(after) }), after));
  return key;
}

function timeButton(text: string, ms: number): HTMLElement {
  const button = document.createElement('button');
  button.type = 'button';
  button.dataset.t = String(ms);
  button.textContent = text;
  return button;
}
