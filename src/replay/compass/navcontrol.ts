import { t } from '#texts/lang';
import './navcontrol.css';

export interface NavControlOptions {
  /** The control's place on the page, empty. */
  el: HTMLElement;
  /** One step in for 1, out for −1. */
  zoom(direction: 1 | -1): void;
  north(): void;
  /** Always open. */
  pinned?: boolean;
}

/** It folds so long after its last use, ms. */
const FOLD_MS = 3500;
/** A click so soon after the mouse has opened it was meant to open it, ms. */
const HOVER_MS = 1500;

const NEEDLE = `<svg viewBox="-12 -12 24 24" aria-hidden="true">
  <g><path d="M0-10 4 1h-8z" fill="#ff6b5b"/><path d="M0 10 4-1h-8z" fill="#dfe9ee"/></g>
  <circle r="1.6" fill="#06202b"/>
</svg>`;

/** A compass that unfolds into the view's buttons: closer, farther, north up. */
export class NavControl {
  isOpen = false;
  private readonly compass = makeButton('compass');
  private readonly group = document.createElement('div');
  private readonly closer = makeButton('closer', '+');
  private readonly farther = makeButton('farther', '−');
  private readonly north = makeButton('north', 'N');
  private readonly needle: SVGElement;
  /** Whole degrees, as the needle shows them. */
  private bearing: number | null = null;
  private hoveredAt = Number.NEGATIVE_INFINITY;
  private timer: ReturnType<typeof setTimeout> | undefined;

  constructor(private readonly options: NavControlOptions) {
    const { el, zoom, north, pinned = false } = options;
    this.compass.innerHTML = NEEDLE;
    this.needle = this.compass.querySelector('g')!;
    this.group.setAttribute('role', 'group');
    this.group.append(this.closer, this.farther, this.north);
    el.append(this.group, this.compass);

    this.compass.addEventListener('click', () => this.turnCompass());
    this.onUse(this.closer, () => zoom(1));
    this.onUse(this.farther, () => zoom(-1));
    this.onUse(this.north, north);
    el.addEventListener('pointerdown', (event) => event.stopPropagation());
    el.addEventListener('pointerenter', ({ pointerType }) => {
      if (pointerType !== 'mouse') return;
      this.hoveredAt = performance.now();
      this.setOpen(true);
    });
    el.addEventListener('pointerleave', ({ pointerType }) => {
      if (pointerType === 'mouse') this.arm();
    });
    this.relang();
    this.setOpen(pinned);
  }

  relang(): void {
    nameIt(this.compass, t('Map controls: zoom and north'));
    nameIt(this.closer, t('Zoom in'));
    nameIt(this.farther, t('Zoom out'));
    nameIt(this.north, t('North'));
    this.group.ariaLabel = t('Zoom and north');
  }

  setOpen(on: boolean): void {
    this.isOpen = on;
    this.group.hidden = !on;
    this.compass.ariaExpanded = String(on);
    clearTimeout(this.timer);
    if (on) this.arm();
  }

  /** Starts the time until it folds. */
  arm(): void {
    clearTimeout(this.timer);
    if (this.options.pinned || !this.isOpen) return;
    this.timer = setTimeout(() => {
      if (this.isInUse()) this.arm();
      else this.setOpen(false);
    }, FOLD_MS);
  }

  /** Degrees from north that the picture's top points to. */
  setBearing(degrees: number | null): void {
    const bearing = Math.round(degrees ?? 0);
    if (bearing === this.bearing) return;
    this.bearing = bearing;
    this.needle.setAttribute('transform', `rotate(${-bearing})`);
  }

  private turnCompass(): void {
    if (this.options.pinned) return;
    if (this.isOpen && performance.now() - this.hoveredAt < HOVER_MS) this.arm();
    else this.setOpen(!this.isOpen);
  }

  private onUse(button: HTMLElement, act: () => void): void {
    button.addEventListener('click', () => {
      act();
      this.arm();
    });
  }

  /** A mouse rests on it, or the keyboard has got here. */
  private isInUse(): boolean {
    const { el } = this.options;
    return (
      (matchMedia('(hover: hover)').matches && el.matches(':hover')) || !!el.querySelector(':focus-visible')
    );
  }
}

function makeButton(className: string, text = ''): HTMLButtonElement {
  return Object.assign(document.createElement('button'), { type: 'button', className, textContent: text });
}

function nameIt(button: HTMLElement, name: string): void {
  button.ariaLabel = name;
  button.title = name;
}
