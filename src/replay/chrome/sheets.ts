import './sheets.css';

import { takeEscape } from './escape';
import { isNarrow } from './narrow';

/** The window area under the open sheet, CSS px. */
export interface SheetCover {
  left: number;
  right: number;
  bottom: number;
}

export interface SheetOptions {
  /** Where it stands on a wide window. */
  side?: 'left' | 'right';
  onOpen?(): void;
  onClose?(): void;
}

const SIDE_GAP = 8;
const SWIPE_CLOSES = 60;

const sheets: Sheet[] = [];

/** A panel out of sight until it is asked for: from below on a narrow window, else at the side. One is open at a time. */
export class Sheet {
  /** Told what the open sheet covers, whenever that changes. */
  static onCover: ((cover: SheetCover) => void) | null = null;
  isOpen = false;
  private readonly side: 'left' | 'right';
  private giveBackEscape = () => {};

  constructor(
    readonly element: HTMLElement,
    /** Opens and closes it. */
    readonly button: HTMLElement,
    private readonly options: SheetOptions = {},
  ) {
    this.side = options.side ?? 'left';
    if (!sheets.length) listenToPage();
    sheets.push(this);
    element.tabIndex = -1;
    element.dataset.covers = '';
    button.ariaExpanded = 'false';
    button.addEventListener('click', () => this.toggle());
    element.addEventListener('click', ({ target }) => {
      if ((target as Element).closest('[data-close]')) this.close();
    });
    const head = element.querySelector<HTMLElement>('.sheet-head');
    if (head) this.bindSwipe(head);
  }

  toggle(): void {
    if (this.isOpen) this.close();
    else this.open();
  }

  open(): void {
    for (const other of sheets) if (other !== this) other.close(true);
    if (!this.isOpen) this.giveBackEscape = takeEscape(() => this.close());
    this.isOpen = true;
    this.element.hidden = false;
    this.element.style.transform = '';
    this.button.ariaExpanded = 'true';
    this.place();
    this.element.focus({ preventScroll: true });
    this.options.onOpen?.();
    Sheet.report();
  }

  /** `quiet`: another sheet opens at once and reports. */
  close(quiet = false): void {
    if (!this.isOpen) return;
    this.isOpen = false;
    this.giveBackEscape();
    if (!quiet && this.element.contains(document.activeElement)) this.button.focus();
    this.element.hidden = true;
    this.button.ariaExpanded = 'false';
    this.options.onClose?.();
    if (!quiet) Sheet.report();
  }

  /** At the side or at the bottom, as the window is now. */
  place(): void {
    this.element.classList.toggle('side', !Sheet.bottomMode());
    this.element.classList.toggle('right', this.side === 'right');
  }

  private coverNow(): SheetCover {
    const { width, height } = this.element.getBoundingClientRect();
    if (Sheet.bottomMode()) return { left: 0, right: 0, bottom: height };
    return { left: 0, right: 0, bottom: 0, [this.side]: width + SIDE_GAP };
  }

  /** A bottom sheet follows a finger that pulls its head down, and goes when it was pulled far enough. */
  private bindSwipe(head: HTMLElement): void {
    let from: number | null = null;
    let travel = 0;
    head.addEventListener('pointerdown', (event) => {
      if (!Sheet.bottomMode() || (event.target as Element).closest('button, input')) return;
      head.setPointerCapture(event.pointerId);
      from = event.clientY;
      travel = 0;
    });
    head.addEventListener('pointermove', ({ clientY }) => {
      if (from === null) return;
      travel = Math.max(0, clientY - from);
      this.element.style.transform = `translateY(${travel}px)`;
    });
    const release = () => {
      if (from === null) return;
      from = null;
      this.element.style.transform = '';
      if (travel > SWIPE_CLOSES) this.close();
    };
    head.addEventListener('pointerup', release);
    head.addEventListener('pointercancel', release);
  }

  static bottomMode(): boolean {
    return isNarrow();
  }

  static anyOpen(): boolean {
    return sheets.some(({ isOpen }) => isOpen);
  }

  /** True when one was open. */
  static closeAny(): boolean {
    const open = sheets.filter(({ isOpen }) => isOpen);
    for (const sheet of open) sheet.close();
    return open.length > 0;
  }

  static cover(): SheetCover {
    return sheets.find(({ isOpen }) => isOpen)?.coverNow() ?? { left: 0, right: 0, bottom: 0 };
  }

  /** Moves the page's bars clear of the open sheet. */
  static report(): void {
    const cover = Sheet.cover();
    const { style } = document.documentElement;
    style.setProperty('--pl', `${cover.left}px`);
    style.setProperty('--pr', `${cover.right}px`);
    Sheet.onCover?.(cover);
  }
}

function listenToPage(): void {
  window.addEventListener('resize', () => {
    const open = sheets.find(({ isOpen }) => isOpen);
    if (!open) return;
    open.place();
    Sheet.report();
  });
  // Before the pressed control hears of it, which then does its own job.
  document.addEventListener('pointerdown', closeForOther, { capture: true });
}

/** A press on another control of the page closes the sheet, unless that control has to do with sheets itself. */
function closeForOther({ target }: PointerEvent): void {
  const pressed = target as Element;
  if (
    !pressed.closest('button, a, input') ||
    pressed.closest('[data-sheet-btn], #cfm, #toast, #ve-turnstile')
  )
    return;
  if (sheets.some(({ button }) => button.contains(pressed))) return;
  for (const sheet of sheets) if (sheet.isOpen && !sheet.element.contains(pressed)) sheet.close();
}
