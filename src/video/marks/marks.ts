import { make } from '#base/elements';
import type { Span } from '#base/span';
import { fmtDuration } from '#base/units';
import { t } from '#texts/lang';
import type { Clips } from '../clips/clips';
import { boatsInView } from '../clips/inview';
import { timeOf } from '../clips/times';
import { whistleMarks } from '../clips/whistles';
import type { PlayableClip, VideoPage } from '../types';
import { markBox } from './box';
import './marks.css';

export interface ClipMarksOptions {
  clips: Clips;
  nameOf: VideoPage['nameOf'];
  /** A clip was tapped. */
  play(clip: PlayableClip): void;
  /** A whistle was tapped, heard at `t`. */
  hear(clip: PlayableClip, t: number): void;
}

interface Mark {
  button: HTMLButtonElement;
  from: number;
  /** The same as `from` for a whistle. */
  to: number;
}

/** The session's clips, and the whistles heard in them, as buttons over a time slider. */
export class ClipMarks {
  readonly element = make('div', { id: 'vmarks', hidden: true });
  private marks: Mark[] = [];
  private key = '';

  constructor(private readonly options: ClipMarksOptions) {}

  /** Makes the buttons for the clips as they are now; those with `boat` in them stand out. Answers whether there are
   *  new ones, which `place` must then lay out. */
  build(boat: string): boolean {
    const { playable } = this.options.clips;
    const whistles = whistleMarks(playable);
    const shown = playable.map((clip) => ({ clip, isHot: boatsInView(clip).includes(boat) }));
    const key = JSON.stringify([
      shown.map(({ clip: { id, t0_ms, dur_s }, isHot }) => [id, t0_ms, dur_s, isHot]),
      whistles.map(({ clip, t_ms }) => [clip.id, t_ms]),
    ]);
    // A button that stays may be under a finger, or have the focus.
    if (key === this.key) return false;
    this.key = key;
    this.marks = [
      ...shown.map(({ clip, isHot }) => this.clipMark(clip, isHot)),
      ...whistles.map(({ clip, t_ms }) => this.whistleMark(clip, t_ms)),
    ];
    this.element.replaceChildren(...this.marks.map(({ button }) => button));
    return true;
  }

  /** Lays them over a slider `width` px wide that shows `window`; `xOf` knows where a moment stands in it. */
  place(width: number, window: Span, xOf: (t: number) => number): void {
    for (const { button, from, to } of this.marks) {
      const isWhistle = from === to;
      button.hidden = isWhistle ? from < window[0] || from > window[1] : to <= window[0] || from >= window[1];
      if (button.hidden) continue;
      const box = markBox(xOf(from), xOf(to), width);
      button.style.left = `${(isWhistle ? xOf(from) : box.left).toFixed(1)}px`;
      if (!isWhistle) button.style.width = `${box.width.toFixed(1)}px`;
    }
    this.element.hidden = this.marks.every(({ button }) => button.hidden);
  }

  /** What a pointer on a mark is told; nothing for a clip that is gone. */
  words(id: string, isWhistle: boolean): string {
    const { clips, nameOf } = this.options;
    const clip = clips.get(id);
    if (!clip) return '';
    if (isWhistle) return t('Whistle — tap to jump there');
    const number = clips.numbers.get(id);
    const about = [
      number && `${number} / ${clips.numbers.size}`,
      clip.boat && nameOf(clip.boat),
      fmtDuration(clip.dur_s),
    ];
    return `🎥 ${about.filter(Boolean).join(' · ')} — ${t('tap to watch')}`;
  }

  /** The next build writes every text again. */
  forget(): void {
    this.key = '';
  }

  private clipMark({ id, t0_ms, dur_s }: PlayableClip, isHot: boolean): Mark {
    const words = { when: timeOf(t0_ms), n: Math.round(dur_s) };
    const button = this.button(id, t('Video at {when}, {n} s: watch', words), this.options.play);
    button.classList.toggle('hot', isHot);
    return { button, from: t0_ms, to: t0_ms + dur_s * 1000 };
  }

  private whistleMark({ id }: PlayableClip, at: number): Mark {
    const words = t('Whistle at {when}: jump there', { when: timeOf(at) });
    const button = this.button(id, words, (clip) => this.options.hear(clip, at));
    button.className = 'wh';
    return { button, from: at, to: at };
  }

  private button(id: string, ariaLabel: string, act: (clip: PlayableClip) => void): HTMLButtonElement {
    const onclick = () => {
      // The list may have been read again since the button was made.
      const clip = this.options.clips.get(id);
      if (clip) act(clip);
    };
    const button = make('button', { type: 'button', ariaLabel, onclick });
    button.dataset.id = id;
    return button;
  }
}
