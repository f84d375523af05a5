import type { BoatState } from '#race/sim/types';
import { t } from '#texts/strings';
import { Chip } from './chip';

/** Seconds after a tack or gybe in which flattening the boat still gains something. */
const WINDOW_S = 1.6;

/** Tells when to flatten the boat out of a roll tack, and does so at a tap. */
export class FlattenCue {
  private readonly chip = new Chip('flatten', t('flatten'));

  constructor(flatten: () => void) {
    const { element } = this.chip.onPress(flatten);
    element.id = 'rxFlat';
    element.hidden = true;
    document.body.append(element);
  }

  update({ roll }: BoatState): void {
    const { chip } = this;
    if (!roll?.held || roll.done || roll.t >= WINDOW_S) {
      this.hide();
      return;
    }
    chip.show(true);
    const isNow = roll.fill !== null;
    chip.say(t(isNow ? 'flattenNow' : 'flatten'));
    chip.element.classList.toggle('now', isNow);
  }

  hide(): void {
    this.chip.show(false);
  }
}
