import './switch.css';

import { byId } from '#base/elements';
import { t } from '#texts/lang';
import type { Component } from '../component';
import type { ReplayPage } from '../page';

/** Whose bars stand behind the slider. Out of sight until the viewer has chosen a boat; the choice stands in
 *  `page.url.hist`, which the bars follow. */
export function makeBarsSwitch(page: ReplayPage): Component {
  const { url } = page;
  const button = byId('hmode');
  const dot = button.querySelector('i')!;

  const choose = (hist: 'boat' | 'fleet') => {
    url.hist = hist;
    page.addressAt = 0;
    page.wake();
    button.hidden = false;
    write();
  };
  const write = () => {
    for (const part of button.querySelectorAll<HTMLElement>('[data-m]')) {
      part.classList.toggle('on', part.dataset['m'] === url.hist);
    }
    const { name, color } = page.my;
    dot.style.background = color;
    button.ariaLabel =
      url.hist === 'boat'
        ? t('Bars: {name} — tap for the fleet', { name })
        : t('Bars: the fleet — tap for {name}', { name });
  };

  button.addEventListener('click', () => choose(url.hist === 'boat' ? 'fleet' : 'boat'));
  if (url.hist === 'boat') choose('boat');
  return { myBoatChanged: () => choose('boat'), namesChanged: write, relang: write };
}
