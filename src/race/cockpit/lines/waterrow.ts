/*
 * Draws the water as a rectangle that slides up behind a hull-shaped clip, with a line of text
 * beside it. The page is touched only where something differs, as `show` is called again and
 * again.
 */
import { make, setText } from '#base/elements';
import { t } from '#texts/strings';

const SHOWN_FROM = 0.02;
const BAD_FROM = 0.25;
/** Where the water stands in the empty hull, and how far it rises, in the picture's own units. */
const LEVEL = { empty: 22, rise: 19 };
const HULL = `<svg viewBox="0 0 44 22">
  <clipPath id="rxHull"><path d="M2 3h40l-4 17H6z"/></clipPath>
  <rect clip-path="url(#rxHull)" width="44" height="22" y="22"/>
  <path d="M2 3h40l-4 17H6z"/>
</svg>`;

/** How full the boat is. */
export class WaterRow {
  private readonly hull = make('i', { innerHTML: HULL, ariaHidden: 'true' });
  private readonly surface = this.hull.querySelector('rect')!;
  private readonly text = make('b');
  readonly element = make('div', { id: 'rxWater', hidden: true }, this.hull, this.text);
  private level = '';

  /** 0 to 1. */
  show(water: number, isSailor: boolean): void {
    const { element } = this;
    const isHidden = water <= SHOWN_FROM;
    if (element.hidden !== isHidden) element.hidden = isHidden;
    // A hidden row keeps its old text and level; both are brought up to date in the call that
    // shows it again.
    if (isHidden) return;
    const isBad = water > BAD_FROM;
    element.classList.toggle('bad', isBad);
    const wording = isSailor ? (isBad ? 'waterBad' : 'waterSome') : 'waterAuto';
    setText(this.text, t(wording, { p: Math.round(100 * water) }));
    // Half full gives 22 − 19 × 0.5 = 12.5. Full gives 3, the hull's upper edge.
    const level = (LEVEL.empty - LEVEL.rise * water).toFixed(1);
    if (level === this.level) return;
    this.level = level;
    this.surface.setAttribute('y', level);
  }
}
