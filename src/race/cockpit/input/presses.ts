const PRESSED = 'button, a, summary, [role="button"]';

/** The keys that press what has the focus. */
export function isPressKey({ code }: KeyboardEvent): boolean {
  return code === 'Enter' || code === 'Space';
}

/** Knows whether the player has come to a button by keyboard. That one gets its keys; one that was only clicked would keep
 *  them from the boat. */
export class PressedByKey {
  private button: EventTarget | null = null;

  constructor() {
    document.addEventListener('focusin', ({ target }) => {
      // Asked now: with the next key, a browser may show the focus of a clicked one, too.
      const isReached =
        target instanceof Element && target.matches(PRESSED) && target.matches(':focus-visible');
      this.button = isReached ? target : null;
    });
  }

  takes(event: KeyboardEvent): boolean {
    return isPressKey(event) && event.target !== null && event.target === this.button;
  }
}
