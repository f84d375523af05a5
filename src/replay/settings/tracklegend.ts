/*
 * Shows the name and legend of the current track meaning in a box, starts to fade it after three
 * seconds and hides it half a second later. One timer serves both steps, so a new `show` cancels
 * whichever is pending.
 */
import { make } from '#base/elements';
import { escapeHtml } from '#base/html';
import type { ReplayPage } from '../page';
import { TRACKS } from './choices';
import { pageLegend } from './legend';

const SHOWN_MS = 3000;
const FADE_MS = 500;

/** Says over the picture what the tracks show now, and goes again. */
export class TrackLegend {
  private readonly element = make('div', {
    id: 'legend',
    className: 'glass legend',
    role: 'status',
    hidden: true,
  });
  private timer: ReturnType<typeof setTimeout> | undefined;

  constructor(private readonly page: ReplayPage) {
    document.body.append(this.element);
  }

  show(): void {
    const { track } = this.page.url.prefs;
    const name = TRACKS.find(({ value }) => value === track)!.label();
    this.element.innerHTML = `<b>${escapeHtml(name)}</b> · ${pageLegend(this.page, track)}`;
    this.element.hidden = false;
    // The class is still there from an earlier fade, whether finished or under way.
    this.element.classList.remove('gone');
    clearTimeout(this.timer);
    this.timer = setTimeout(() => this.fadeOut(), SHOWN_MS);
  }

  relang(): void {
    // Rewriting a visible legend also starts its three seconds again.
    if (!this.element.hidden) this.show();
  }

  private fadeOut(): void {
    this.element.classList.add('gone');
    this.timer = setTimeout(() => {
      this.element.hidden = true;
    }, FADE_MS);
  }
}
