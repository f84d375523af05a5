import { make, setText } from '#base/elements';
import type { BoatState } from '#race/sim/types';
import { t } from '#texts/strings';
import { viewportWidth } from '../viewport';
import { windFigures } from './wind';

/** Narrower windows have no room for words beside the abbreviations, px. */
const WORDS_FROM = 600;
const UNKNOWN_WIDTH = 400;
const ROSE = `<svg viewBox="-20 -20 40 40">
  <circle r="18"/>
  <text y="-9">N</text>
  <path d="M0 -17 6 -5H2V14H-2V-5H-6Z"/>
</svg>`;

/** Words of the abbreviations. */
const WORDS = { TWS: 'w_wind', TWD: 'w_from', TWA: 'w_angle', AWA: 'w_app' } as const;
type Abbreviation = keyof typeof WORDS;

/** The wind: a rose with north up, and its figures. */
export class WindBlock {
  private readonly rose = make('i', { innerHTML: ROSE, ariaHidden: 'true' });
  private readonly arrow = this.rose.querySelector('path')!;
  private readonly labels = {
    TWS: make('small'),
    TWD: make('small'),
    TWA: make('small'),
    AWA: make('small'),
  };
  private readonly figures = { TWS: make('b'), TWD: make('b'), TWA: make('b'), AWA: make('b') };
  private readonly gust = make('b', { className: 'gust' });
  private readonly point = make('span');
  readonly element = make(
    'div',
    { id: 'rxWind' },
    this.rose,
    make(
      'div',
      {},
      make('div', {}, ...this.entry('TWS'), ' kn ', this.gust),
      make('div', {}, ...this.entry('TWD'), ' ', this.point),
      make('div', {}, ...this.entry('TWA'), ' ', ...this.entry('AWA')),
    ),
  );
  private direction = Number.NaN;

  /** `gust` is its share of the wind at the boat. */
  show(st: BoatState, gust: number, isSailor: boolean): void {
    const { figures } = this;
    const wind = windFigures(st, gust);
    this.label(isSailor);
    setText(figures.TWS, String(wind.base));
    setText(this.gust, wind.gust === null ? '' : `${t('w_gust')} ${wind.gust}`);
    setText(figures.TWD, `${wind.from}°`);
    setText(this.point, wind.point);
    setText(figures.TWA, `${wind.twa}°`);
    setText(figures.AWA, `${wind.awa}°`);
    if (wind.from === this.direction) return;
    this.direction = wind.from;
    // The arrow points where the wind blows to.
    this.arrow.setAttribute('transform', `rotate(${(wind.from + 180) % 360})`);
  }

  private label(isSailor: boolean): void {
    const isNarrow = (viewportWidth() || UNKNOWN_WIDTH) < WORDS_FROM;
    for (const abbreviation of Object.keys(WORDS) as Abbreviation[]) {
      const isAlone = isSailor || (isNarrow && abbreviation !== 'TWS');
      setText(this.labels[abbreviation], labelled(abbreviation, WORDS[abbreviation], !isAlone));
    }
  }

  private entry(abbreviation: Abbreviation): (Node | string)[] {
    return [this.labels[abbreviation], ' ', this.figures[abbreviation]];
  }
}

/** An abbreviation as sailors use it, or with its word for everyone else. */
export function labelled(abbreviation: string, word: string, isExplained: boolean): string {
  return isExplained ? `${t(word)} · ${abbreviation}` : abbreviation;
}
