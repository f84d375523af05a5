import { make, setText } from '#base/elements';
import { t } from '#texts/strings';

/** Stamina above these is good, and still some. */
const LEVELS = { good: 0.5, some: 0.2 };

/** How much strength is left for hiking. */
export class LegsBar {
  private readonly word = make('small');
  private readonly fill = make('b');
  readonly element = make('div', { id: 'rxStam' }, this.word, make('i', {}, this.fill));
  private percent = Number.NaN;

  relang(): void {
    setText(this.word, t('legs'));
  }

  /** 0 to 1. */
  show(stamina: number): void {
    const percent = Math.round(100 * stamina);
    if (percent === this.percent) return;
    this.percent = percent;
    this.fill.style.width = `${percent}%`;
    this.fill.className = stamina > LEVELS.good ? 'good' : stamina > LEVELS.some ? 'warn' : 'bad';
  }
}
