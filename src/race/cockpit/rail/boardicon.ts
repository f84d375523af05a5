import { make } from '#base/elements';

/** How far the board rises in its case, in the picture's own units. */
const RISE = 14;
const HULL = `<svg viewBox="0 0 40 40">
  <path class="water" d="M0 23h40v17H0z"/>
  <path class="hull" d="M4 13h32l-5 14H9z"/>
  <path class="case" d="M17 13h6v14h-6z"/>
  <rect class="blade" x="18" y="7" width="4" height="30" rx="1"/>
  <path class="line" d="M0 23h5.500M34.500 23H40"/>
</svg>`;

/** A hull in section, with its centreboard as it stands. */
export class BoardIcon {
  readonly element = make('i', { className: 'rx-board', ariaHidden: 'true', innerHTML: HULL });
  private readonly blade = this.element.querySelector('rect')!;
  private offset = '0.0';

  /** 0 down … 1 up. */
  move(at: number): void {
    const offset = (-RISE * at).toFixed(1);
    if (offset === this.offset) return;
    this.offset = offset;
    this.blade.setAttribute('transform', `translate(0 ${offset})`);
  }
}
