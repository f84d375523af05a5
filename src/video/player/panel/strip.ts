/*
 * Puts one button per whistle on a line as long as the clip, and moves a head along it as the
 * video plays. show() rebuilds the buttons only when its key changes, and showHead() touches the
 * style only when the written position does, so both can be called often.
 */
import { make } from '#base/elements';
import { clamp } from '#base/numbers';
import { t } from '#texts/lang';
import { timeOf } from '../../clips/times';
import { whistleShare, whistlesOf } from '../../clips/whistles';
import type { PlayableClip } from '../../types';
import { iconButton, label } from './icon';

/** The clip's whistles on a line over the video; a tap on one jumps there. */
export class WhistleStrip {
  readonly element = make('div', { className: 'whistles', hidden: true });
  private readonly head = make('b');
  private headAt = '';
  private key = '';

  constructor(private readonly jump: (t: number) => void) {}

  show(clip: PlayableClip): void {
    const whistles = whistlesOf(clip);
    // Holds all that the buttons are made from except the language, hence forget().
    const key = [clip.id, clip.t0_ms, ...whistles.map(({ t_ms }) => t_ms)].join();
    if (key === this.key) return;
    this.key = key;
    const buttons = whistles.map((whistle) => {
      const button = iconButton('whistle', () => this.jump(whistle.t_ms));
      button.style.left = percent(whistleShare(clip, whistle));
      const when = timeOf(whistle.t_ms);
      label(
        button,
        t('Whistle at {when} — tap to jump there', { when }),
        t('Whistle at {when}: jump there', { when }),
      );
      return button;
    });
    // The same head element goes back in, so it keeps its position.
    this.element.replaceChildren(this.head, ...buttons);
    this.element.hidden = !whistles.length;
  }

  /** Called every frame. */
  showHead(second: number, length: number): void {
    if (this.element.hidden) return;
    // Second 3 of 12 gives "25.00%"; an unknown length of 0 gives the start instead of a division
    // by zero.
    const at = percent(length > 0 ? clamp(second / length, 0, 1) : 0);
    if (at === this.headAt) return;
    this.headAt = at;
    this.head.style.left = at;
  }

  /** The next show writes every text again. */
  forget(): void {
    this.key = '';
  }
}

function percent(share: number): string {
  return `${(share * 100).toFixed(2)}%`;
}
