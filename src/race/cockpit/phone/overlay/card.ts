/*
 * Builds the box of a hint once and rewrites its texts at each `show`. Which hint comes next is up
 * to the caller, who hears of every click through `onNext`, on the last hint too.
 */
import { make } from '#base/elements';
import type { t } from '#texts/strings';
import { HINTS } from './hints';

/** The words of one hint at a time. */
export class HintCard {
  readonly element = make('div', { className: 'ph-hint', hidden: true });
  private readonly title = make('b');
  private readonly text = make('p');
  private readonly count = make('span', { className: 'ph-n' });
  private readonly button = make('button', { type: 'button' });

  constructor(onNext: () => void) {
    const { element, title, text, count, button } = this;
    element.append(title, text, make('div', {}, count, button));
    button.addEventListener('click', onNext);
    // The game has its own use for the keys that press a button.
    for (const type of ['keydown', 'keyup'] as const) {
      element.addEventListener(type, (event) => {
        // Stops the key from reaching listeners further up; the browser still turns it into a
        // click.
        if (event.key === 'Enter' || event.key === ' ') event.stopPropagation();
      });
    }
  }

  show(index: number, translate: typeof t): void {
    // The index has to lie within `HINTS`, or this throws.
    const { key } = HINTS[index]!;
    const isLast = index === HINTS.length - 1;
    this.title.textContent = translate(`${key}_t`);
    this.text.textContent = translate(key);
    this.count.textContent = translate('ph_hintN', { n: index + 1, m: HINTS.length });
    this.button.textContent = translate(isLast ? 'ph_gotIt' : 'ph_next');
    this.element.hidden = false;
  }

  focus(): void {
    // Comes after `show`, since a hidden button takes no focus; the page must not scroll to it.
    this.button.focus({ preventScroll: true });
  }
}
