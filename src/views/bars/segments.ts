import { make } from '#base/elements';
import type { Span } from '#base/span';
import type { Activity, ActivityPiece } from '#session/types';
import { t } from '#texts/lang';
import { timeText } from '#texts/timetext';
import { sliderX } from './slidermap';

/** What a boat can be doing. */
export const SEG: Readonly<Record<string, { color: string; label(): string }>> = {
  sailing: { color: '#2f9e6e', label: () => t('Sailing') },
  race: { color: '#43e8d8', label: () => t('Race') },
  speed_test: { color: '#b48cff', label: () => t('Speed test') },
  towing: { color: '#ff9f43', label: () => t('Towed') },
  transit: { color: '#8a7f6a', label: () => t('Transit') },
  carried: { color: '#d9a441', label: () => t('Carried') },
  buoy: { color: '#ffce4d', label: () => t('Placed (mark)') },
  shore: { color: '#6c7a86', label: () => t('Ashore') },
  handling: { color: '#9aa3ab', label: () => t('Phone handling') },
};

/** px */
const NARROWEST = 3;

interface Shown {
  piece: ActivityPiece;
  button: HTMLButtonElement;
  /** Where the part in view begins. */
  from: number;
}

/** What one boat was doing when: a button for each piece of its time, to jump there. */
export class Segments {
  readonly element = make('div', { id: 'segs', hidden: true });
  private shown: Shown[] = [];

  constructor(private readonly onJump: (t: number) => void) {}

  /** Pieces with the source "default" are left out: nobody measured them or wrote them down. */
  build(activity: Activity | null, boat: string): void {
    const pieces = (activity?.timelines[boat] ?? []).filter(
      ({ source, kind }) => source !== 'default' && Object.hasOwn(SEG, kind),
    );
    this.shown = pieces.map((piece) => {
      const button = make('button', { type: 'button' });
      button.style.background = SEG[piece.kind]!.color;
      const shown = { piece, button, from: piece.t0_ms };
      button.addEventListener('click', () => this.onJump(Math.round(shown.from)));
      return shown;
    });
    this.element.replaceChildren(...this.shown.map(({ button }) => button));
  }

  /** Lays the pieces over a slider `width` px wide that shows `window`. The buttons stay: one may be under a finger. */
  place(width: number, window: Span): void {
    for (const shown of this.shown) {
      const { piece, button } = shown;
      const from = Math.max(window[0], piece.t0_ms);
      const to = Math.min(window[1], piece.t1_ms);
      button.hidden = to <= from;
      if (button.hidden) continue;
      shown.from = from;
      const left = sliderX(from, width, window);
      button.style.left = `${left}px`;
      button.style.width = `${Math.max(NARROWEST, sliderX(to, width, window) - left)}px`;
      const words = { label: SEG[piece.kind]!.label(), when: `${timeText(from)}–${timeText(to)}` };
      button.title = t('{label} {when} — tap to jump there', words);
      button.ariaLabel = t('{label} {when}, jump to its start', words);
    }
    this.element.hidden = this.shown.every(({ button }) => button.hidden);
  }
}
