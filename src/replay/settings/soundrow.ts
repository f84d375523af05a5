import { make, setText } from '#base/elements';
import { t } from '#texts/lang';
import type { Section } from './section';

/** The sound's own switch in a row with its name. The row is out of sight as long as the switch is. */
export function soundRow(soundBtn: HTMLElement): Section {
  const label = make('span');
  const group = make('div', {}, soundBtn);
  return {
    element: make('div', { className: 'set-row' }, label, group),
    render: () => setText(label, t('Sound')),
  };
}
