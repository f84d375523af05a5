import { make } from '#base/elements';
import type { t } from '#texts/strings';
import type { PhoneHud } from '../../phone';
import type { Spot } from './hints';
import { type PhonePlace, SCREEN } from './layout';

/** A press that moved further, px, was no tap. */
const TAP_PX = 12;

/** The phone as an element: its screen, which takes taps, and its side keys. */
export class Device {
  readonly element = make('div', { className: 'ph-phone' });
  private readonly screen = make('canvas', { className: 'ph-screen', role: 'img' });
  private readonly ring = make('div', { className: 'ph-ring', hidden: true });
  private readonly volumeUp = make('button', {
    type: 'button',
    className: 'ph-vol ph-volup',
    textContent: '▲',
  });
  private readonly volumeDown = make('button', {
    type: 'button',
    className: 'ph-vol ph-voldn',
    textContent: '▼',
  });
  private copied = -1;
  private pressed: { x: number; y: number } | null = null;

  /** `onPress` hears of every tap that changed the screen. */
  constructor(
    private readonly hud: PhoneHud,
    private readonly onPress: () => void,
  ) {
    const { element, screen, ring, volumeUp, volumeDown } = this;
    element.append(screen, ring, volumeUp, volumeDown);
    volumeUp.addEventListener('click', () => this.tell(hud.volumeUp()));
    volumeDown.addEventListener('click', () => this.tell(hud.volumeDown()));
    screen.addEventListener('pointerdown', ({ clientX, clientY }) => {
      this.pressed = { x: clientX, y: clientY };
    });
    screen.addEventListener('pointerup', ({ clientX, clientY }) => this.release(clientX, clientY));
  }

  /** In the language of now. */
  relang(translate: typeof t): void {
    this.screen.ariaLabel = translate('ph_title');
    this.volumeUp.ariaLabel = translate('ph_volUp');
    this.volumeDown.ariaLabel = translate('ph_volDn');
  }

  place({ left, top, width, height }: PhonePlace): void {
    Object.assign(this.element.style, {
      left: `${left}px`,
      top: `${top}px`,
      width: `${width}px`,
      height: `${height}px`,
      borderRadius: `${0.09 * width}px / ${0.042 * height}px`,
    });
    this.sharpen(width);
    this.copy();
  }

  /** Shows the newest picture; false when it was there already. */
  copy(): boolean {
    const { hud, screen } = this;
    if (hud.version === this.copied) return false;
    const ctx = screen.getContext('2d', { alpha: false });
    if (!ctx) return false;
    ctx.imageSmoothingQuality = 'high';
    ctx.drawImage(hud.canvas, 0, 0, screen.width, screen.height);
    this.copied = hud.version;
    return true;
  }

  /** Puts a ring around a part of the screen. */
  mark(spot: Spot | null): void {
    this.ring.hidden = !spot;
    if (!spot) return;
    Object.assign(this.ring.style, {
      left: percent(SCREEN.x + SCREEN.w * spot.u),
      top: percent(SCREEN.y + SCREEN.h * spot.v),
      width: percent(SCREEN.w * spot.w),
      height: percent(SCREEN.h * spot.h),
    });
  }

  /** One pixel of the picture on each of the display's: scaled by the page, small print would flicker. */
  private sharpen(width: number): void {
    const { screen, hud } = this;
    const scale = Math.min(1, (SCREEN.w * width * devicePixelRatio) / hud.canvas.width);
    const pixels = Math.round(scale * hud.canvas.width);
    if (screen.width === pixels) return;
    screen.width = pixels;
    screen.height = Math.round(scale * hud.canvas.height);
    this.copied = -1;
  }

  private release(x: number, y: number): void {
    const { pressed, hud, screen } = this;
    this.pressed = null;
    if (!pressed || Math.hypot(x - pressed.x, y - pressed.y) > TAP_PX) return;
    const { left, top, width, height } = screen.getBoundingClientRect();
    this.tell(hud.tap((x - left) / width, (y - top) / height));
  }

  private tell(hasChanged: boolean): void {
    if (!hasChanged) return;
    this.copy();
    this.onPress();
  }
}

function percent(share: number): string {
  return `${100 * share}%`;
}
