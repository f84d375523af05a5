/*
 * Draws a button for each track meaning, with its name, an explanation and a legend of its
 * colours. The buttons are made once from `TRACKS`, and `render` rewrites their contents and marks
 * the one held in the preferences.
 */
import { make, setText } from '#base/elements';
import { t } from '#texts/lang';
import type { ReplayPage } from '../page';
import { TRACKS } from './choices';
import { pageLegend } from './legend';
import type { Section } from './section';

/** What the tracks behind the boats show, each with its legend. */
export class TrackChoices implements Section {
  readonly element = make('div');
  private readonly heading = make('h3');
  private readonly rows = TRACKS.map((choice) => {
    const name = make('b');
    const line = make('span');
    const legend = make('span', { className: 'legend' });
    const button = make('button', { type: 'button', className: 'track' }, name, line, legend);
    return { choice, button, name, line, legend };
  });

  constructor(
    private readonly page: ReplayPage,
    choose: (track: ReplayPage['url']['prefs']['track']) => void,
  ) {
    for (const { choice, button } of this.rows) button.onclick = () => choose(choice.value);
    this.element.append(this.heading, ...this.rows.map(({ button }) => button));
  }

  render(): void {
    setText(this.heading, t('The tracks show'));
    for (const { choice, button, name, line, legend } of this.rows) {
      setText(name, choice.label());
      line.replaceChildren(...withDrawnTarget(choice.line()));
      // Written anew at each render, because the legend depends on the speed unit and on the wind
      // at the playhead. 'off' is left empty, where `pageLegend` would repeat that there are no
      // tracks.
      legend.innerHTML = choice.value === 'off' ? '' : pageLegend(this.page, choice.value);
      button.ariaPressed = String(choice.value === this.page.url.prefs.track);
    }
  }
}

/** Puts a drawn symbol in place of the 🎯, which not every device can show. */
function withDrawnTarget(text: string): (string | Node)[] {
  // "a 🎯 b" becomes "a ", the symbol and " b". Without the symbol `after` is undefined and the
  // text is returned whole. The symbol may occur only once, as just the first two parts are used.
  const [before = '', after] = text.split('🎯');
  return after === undefined
    ? [text]
    : [before, make('i', { className: 'target', textContent: '🎯' }), after];
}
