import { make } from '#base/elements';
import { t } from '#texts/lang';
import { timeText } from '#texts/timetext';
import { momentBefore, type Photo } from './moments';

/** A strip that the viewer has moved is left alone for so long, ms. */
const HANDS_OFF_MS = 4000;

/** All photos of the viewer's boat in a row; a tap jumps to just before one was taken. */
export class Strip {
  private readonly buttons = new Map<Photo, HTMLButtonElement>();
  private marked: Photo | undefined;
  private touchedAt = Number.NEGATIVE_INFINITY;

  constructor(
    private readonly element: HTMLElement,
    private readonly onJump: (t: number) => void,
  ) {
    const touch = () => {
      this.touchedAt = performance.now();
    };
    for (const event of ['pointerdown', 'wheel', 'touchstart', 'touchmove']) {
      element.addEventListener(event, touch, { passive: true });
    }
  }

  build(photos: readonly Photo[]): void {
    this.mark(undefined);
    const before = new Map(this.buttons);
    this.buttons.clear();
    for (const photo of photos) this.buttons.set(photo, before.get(photo) ?? this.buttonFor(photo));
    this.element.replaceChildren(...this.buttons.values());
    this.element.hidden = !photos.length;
  }

  relang(photos: readonly Photo[]): void {
    this.build([]);
    this.build(photos);
  }

  /** Marks the photo nearest to the playhead and brings it into view. */
  mark(photo: Photo | undefined): void {
    if (photo === this.marked) return;
    if (this.marked) this.buttons.get(this.marked)?.classList.remove('near');
    this.marked = photo;
    const button = photo && this.buttons.get(photo);
    if (!button) return;
    button.classList.add('near');
    if (performance.now() - this.touchedAt < HANDS_OFF_MS) return;
    const left = button.offsetLeft + button.offsetWidth / 2 - this.element.clientWidth / 2;
    this.element.scrollTo({ left, behavior: 'smooth' });
  }

  private buttonFor(photo: Photo): HTMLButtonElement {
    const time = timeText(photo.t, { sec: true });
    const image = make('img', { src: photo.url, alt: '', loading: 'lazy', decoding: 'async' });
    const button = make(
      'button',
      { type: 'button', title: time },
      image,
      make('span', { textContent: time }),
    );
    button.ariaLabel = t('Photo at {time}', { time });
    button.addEventListener('click', () => this.onJump(momentBefore(photo)));
    return button;
  }
}
