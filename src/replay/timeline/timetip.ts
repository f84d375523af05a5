import { setPictured, setText } from '#base/elements';
import { clamp } from '#base/numbers';
import { timeText } from '#texts/timetext';

export interface TimeTipOptions {
  /** The slider's box, with the bars and the video marks in it. */
  track: HTMLElement;
  scrub: HTMLElement;
  /** Knows the moment at an x of the slider: the bars, or the timeline itself. */
  histo: { tOf(x: number, width: number): number };
  /** The words for a video mark, or for a whistle heard in that video. */
  markLabel?: (id: string, whistle: boolean) => string;
}

/** px */
const TIP = { width: 80, height: 26, above: 10, edge: 4 };

/** The time under the pointer over the slider; under a finger only while it is down. */
export class TimeTip {
  private readonly options: TimeTipOptions;
  private readonly tip = document.createElement('div');
  private readonly time = document.createElement('b');
  private readonly words = document.createElement('span');
  private finger: number | null = null;

  constructor(options: TimeTipOptions) {
    this.options = options;
    this.tip.id = 'tltip';
    this.tip.className = 'glass';
    this.tip.hidden = true;
    this.tip.setAttribute('aria-hidden', 'true');
    this.tip.append(this.time, this.words);
    document.body.append(this.tip);
    this.bindMouse();
    this.bindFinger();
    window.addEventListener('blur', () => this.hide());
  }

  show(event: MouseEvent): void {
    const { track, scrub, histo } = this.options;
    const slider = scrub.getBoundingClientRect();
    if (slider.width === 0) return;
    const x = clamp(event.clientX - slider.left, 0, slider.width);
    setText(this.time, timeText(histo.tOf(x, slider.width), { sec: true }));
    setPictured(this.words, this.wordsAt(event.target));
    this.words.hidden = this.words.textContent === '';
    this.tip.hidden = false;
    this.place(slider.left + x, track.getBoundingClientRect().top);
  }

  hide(): void {
    this.finger = null;
    this.tip.hidden = true;
  }

  private wordsAt(target: EventTarget | null): string {
    const mark = target instanceof Element && target.closest<HTMLElement>('#vmarks [data-id]');
    if (!mark) return '';
    return this.options.markLabel?.(mark.dataset['id']!, mark.classList.contains('wh')) ?? '';
  }

  /** Centred over x and above the track, inside the window. */
  private place(x: number, top: number): void {
    const width = this.tip.offsetWidth || TIP.width;
    const height = this.tip.offsetHeight || TIP.height;
    const left = Math.max(TIP.edge, Math.min(x - width / 2, innerWidth - width - TIP.edge));
    const y = Math.max(TIP.edge, top - height - TIP.above);
    this.tip.style.transform = `translate(${Math.round(left)}px, ${Math.round(y)}px)`;
  }

  private bindMouse(): void {
    const { track } = this.options;
    track.addEventListener('pointermove', (event) => {
      if (event.pointerType !== 'touch') this.show(event);
    });
    // The wheel zooms: another moment comes under a pointer that stands still.
    track.addEventListener('wheel', (event) => this.show(event), { passive: true });
    track.addEventListener('pointerleave', (event) => {
      if (event.pointerType !== 'touch') this.hide();
    });
  }

  private bindFinger(): void {
    this.options.track.addEventListener('pointerdown', (event) => {
      if (event.pointerType !== 'touch') return;
      this.finger = event.pointerId;
      this.show(event);
    });
    window.addEventListener('pointermove', (event) => {
      if (event.pointerId === this.finger) this.show(event);
    });
    const lift = (event: PointerEvent) => {
      if (event.pointerId === this.finger) this.hide();
    };
    window.addEventListener('pointerup', lift);
    window.addEventListener('pointercancel', lift);
  }
}
