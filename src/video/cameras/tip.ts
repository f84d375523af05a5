import { make } from '#base/elements';
import { clamp } from '#base/numbers';
import { fmtDuration } from '#base/units';
import { t } from '#texts/lang';
import { boatsInView } from '../clips/inview';
import type { PlayableClip, VideoPage } from '../types';
import './tip.css';

interface ClipTipOptions {
  nameOf: VideoPage['nameOf'];
  /** Makes an address of the service's whole. */
  abs(path: string): string;
  picked(clip: PlayableClip): void;
}

const NAMED_BOATS = 3;
/** From the point that it belongs to, and from the window's edges, px. */
const APART = 18;
const EDGE = 6;

/** Tells of a clip on the map before it is opened: a picture, its length and the boats in it. */
export class ClipTip {
  /** The one that it tells of, while it shows. */
  clip: PlayableClip | null = null;
  private readonly element: HTMLElement;
  private written: PlayableClip | null = null;
  private timer: ReturnType<typeof setTimeout> | undefined;

  constructor(private readonly options: ClipTipOptions) {
    const onclick = () => {
      const { clip } = this;
      this.hide();
      if (clip) options.picked(clip);
    };
    this.element = make('div', { id: 'vtip', className: 'glass', hidden: true, onclick });
    document.body.append(this.element);
  }

  /** Above a point of the page, or below it where there is no room; for so many ms, if told. */
  show(clip: PlayableClip, x: number, y: number, forMs = 0): void {
    const { element } = this;
    clearTimeout(this.timer);
    if (forMs) this.timer = setTimeout(() => this.hide(), forMs);
    this.write(clip);
    this.clip = clip;
    element.hidden = false;
    const { offsetWidth: width, offsetHeight: height } = element;
    const left = clamp(x - width / 2, EDGE, innerWidth - width - EDGE);
    const above = y - height - APART;
    const top = clamp(above < EDGE ? y + APART : above, EDGE, innerHeight - height - EDGE);
    element.style.transform = `translate(${Math.round(left)}px, ${Math.round(top)}px)`;
  }

  hide(): void {
    clearTimeout(this.timer);
    this.clip = null;
    this.element.hidden = true;
  }

  /** The page's language or its time display has changed. */
  relang(): void {
    this.written = null;
    this.hide();
  }

  private write(clip: PlayableClip): void {
    if (clip === this.written) return;
    this.written = clip;
    const { abs, nameOf } = this.options;
    const names = boatsInView(clip).map(nameOf);
    const more = names.length - NAMED_BOATS;
    const boats = names.slice(0, NAMED_BOATS).join(', ') + (more > 0 ? ` +${more}` : '');
    const words = t('▶ video · {dur}', { dur: fmtDuration(clip.dur_s) });
    this.element.replaceChildren(
      ...(clip.poster ? [make('img', { src: abs(clip.poster), alt: '' })] : []),
      make('span', { textContent: boats ? `${words} · ${boats}` : words }),
    );
  }
}
