import { make } from '#base/elements';
import { t } from '#texts/lang';
import { timeText } from '#texts/timetext';
import { showModal } from '../chrome/modal';
import type { Photo } from './moments';

/** One photo, as large as the window lets it be. */
export class Viewer {
  private readonly picture = make('img', { alt: '' });
  private readonly caption = make('p');
  private readonly closing = make('button', { type: 'button' });
  private readonly element = make(
    'dialog',
    { id: 'photo' },
    make('figure', {}, this.picture, this.caption),
    this.closing,
  );
  private photo: Photo | null = null;
  private shut = () => {};

  /** `boatName` is asked at each use. */
  constructor(private readonly boatName: () => string) {
    document.body.append(this.element);
    // The click that follows a finger's tap on the floating photo lands here, too: it began elsewhere.
    let isPressed = false;
    this.element.addEventListener('pointerdown', () => {
      isPressed = true;
    });
    this.element.addEventListener('click', ({ target, detail }) => {
      const isOwn = isPressed || detail === 0;
      isPressed = false;
      if (isOwn && target !== this.picture && target !== this.caption) this.close();
    });
    this.write();
  }

  open(photo: Photo): void {
    if (!this.photo) this.shut = showModal(this.element, () => this.close());
    this.photo = photo;
    this.picture.src = photo.url;
    this.write();
  }

  close(): void {
    this.photo = null;
    this.shut();
  }

  write(): void {
    this.element.ariaLabel = t('Photo');
    this.closing.textContent = t('Close');
    if (this.photo)
      this.caption.textContent = `${this.boatName()} · ${timeText(this.photo.t, { sec: true })}`;
  }
}
