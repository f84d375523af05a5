/*
 * Lists one boat's clips as buttons in a single section that is kept for good and refilled.
 * Showing a boat, a new reading of the clips or a call from outside all lead to the same render,
 * which compares a key of the words on show with the last one and leaves the page alone if they
 * agree.
 */
import './boatclips.css';

import { make, pictured } from '#base/elements';
import { t } from '#texts/lang';
import type { Clips } from '#video/clips/clips';
import { boatsInView } from '#video/clips/inview';
import { timeOf } from '#video/clips/times';
import type { PlayableClip, VideoPage } from '#video/types';

interface BoatClipsOptions {
  clips: Clips;
  nameOf: VideoPage['nameOf'];
  play(clip: PlayableClip): void;
}

/** On a boat's card: the clips that were filmed from it, or show it. */
export class BoatClips {
  private readonly element = make('section', { className: 'boatclips', hidden: true });
  private boat: string | null = null;
  private key = '';

  constructor(private readonly options: BoatClipsOptions) {
    options.clips.onRead(() => this.render());
  }

  show(boat: string): Element[] {
    this.boat = boat;
    this.render();
    return [this.element];
  }

  /** Writes it again if anything changed: a button that stays may have the focus. */
  render(): void {
    const { boat } = this;
    const { clips, play } = this.options;
    if (boat === null) return;
    const shown = clips.playable.filter((clip) => clip.boat === boat || boatsInView(clip).includes(boat));
    const rows = shown.map((clip) => ({ id: clip.id, text: this.textOf(clip) }));
    // The heading and texts are part of the key, so a new language or a renamed boat also causes a
    // rewrite.
    const key = JSON.stringify([t('Videos'), rows]);
    if (key === this.key) return;
    this.key = key;
    const buttons = rows.map(({ id, text }) => {
      const onclick = () => {
        // Looked up at the click, since a button may outlive the clip object it was made from.
        const clip = clips.get(id);
        if (clip) play(clip);
      };
      return make('button', { type: 'button', className: 'chip', onclick }, ...pictured(text));
    });
    this.element.replaceChildren(make('h3', { textContent: t('Videos') }), ...buttons);
    this.element.hidden = !rows.length;
  }

  private textOf({ boat, t0_ms, dur_s }: PlayableClip): string {
    // Empty for a clip that names no boat; the filter below then drops it, so that no separator is
    // left hanging.
    const from =
      boat === this.boat
        ? t('filmed from this boat')
        : boat && t('from {boat}', { boat: this.options.nameOf(boat) });
    return [`🎥 ${timeOf(t0_ms)}`, `${Math.round(dur_s)} s`, from].filter(Boolean).join(' · ');
  }
}
