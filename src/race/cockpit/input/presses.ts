const PRESSED = 'button, a, summary, [role="button"]';

/** The keys that press what has the focus. */
export function isPressKey({ code }: KeyboardEvent): boolean {
  return code === 'Enter' || code === 'Space';
}

/** Knows whether the player has come to a button by keyboard. That one gets its keys; one that was only clicked would keep
 *  them from the boat. */
export class PressedByKey {
  private button: EventTarget | null = null;
  private readonly clicked = new WeakSet<EventTarget>();
  private isTabbing = false;

  constructor() {
    for (const type of ['keydown', 'pointerdown'] as const) {
      const hear = (event: Event) => {
        this.isTabbing = event instanceof KeyboardEvent && event.key === 'Tab';
      };
      window.addEventListener(type, hear, { capture: true });
    }
    document.addEventListener('focusin', ({ target }) => {
      this.button =
        target instanceof Element && target.matches(PRESSED) && this.isReached(target) ? target : null;
    });
  }

  takes(event: KeyboardEvent): boolean {
    return isPressKey(event) && event.target !== null && event.target === this.button;
  }

  /** To be asked when the focus comes: with the next key, a browser may show that of a clicked button, too. It also does
   *  when a sheet that Escape has closed gives the focus back, so a click counts until Tab leads to the button. */
  private isReached(button: Element): boolean {
    if (!button.matches(':focus-visible')) this.clicked.add(button);
    else if (this.isTabbing) this.clicked.delete(button);
    return !this.clicked.has(button);
  }
}
