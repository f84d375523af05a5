/** One row of a list that is drawn again and again. */
export interface Row {
  /** Tells the row from the others, the next time the list is drawn, too. */
  key: string;
  /** What it is made from: it is made anew when this changes, and stays otherwise, with whatever the viewer is doing
   *  in it. */
  from: unknown;
  make(): HTMLElement;
  /** Writes what changes more often. */
  paint?(element: HTMLElement): void;
}

interface Made {
  from: string;
  element: HTMLElement;
}

/** Keeps the elements of a list in step with its rows. */
export class Rows {
  private made = new Map<string, Made>();

  constructor(private readonly list: HTMLElement) {}

  /** The row with the key `still`, if it can be seen, stays where the viewer has it: the others move around it. One
   *  that grows shows what is new at its end, one that shrinks its beginning. */
  show(rows: readonly Row[], still: string | null): void {
    const stood = this.placeOf(still);
    const focus = this.focusedControl();
    const before = this.made;
    this.made = new Map(rows.map((row) => [row.key, this.elementOf(row, before.get(row.key))]));
    for (const [key, { element }] of before) if (this.made.get(key)?.element !== element) element.remove();
    let place = this.list.firstElementChild;
    for (const { element } of this.made.values()) {
      if (element === place) place = place.nextElementSibling;
      else this.list.insertBefore(element, place);
    }
    this.focusAgain(focus);
    const stands = this.placeOf(still);
    const { clientHeight } = this.list;
    if (!stood || !stands || stood.top > clientHeight || stood.top + stood.height < 0) return;
    let { top } = stood;
    if (stands.height > stood.height) top = Math.min(top, clientHeight - stands.height);
    if (stands.height < stood.height) top = Math.max(top, 0);
    this.list.scrollTop += stands.top - top;
  }

  /** Has every row made anew, as for another language. */
  forget(): void {
    for (const made of this.made.values()) made.from = '';
  }

  private elementOf({ from, make, paint }: Row, known: Made | undefined): Made {
    const source = JSON.stringify(from);
    const made = known?.from === source ? known : { from: source, element: make() };
    paint?.(made.element);
    return made;
  }

  /** How far below the list's upper edge a row begins, and its height, CSS px. */
  private placeOf(key: string | null): { top: number; height: number } | null {
    const element = key !== null && this.made.get(key)?.element;
    if (!element) return null;
    const { top, height } = element.getBoundingClientRect();
    return { top: top - this.list.getBoundingClientRect().top, height };
  }

  /** The row's key, and the control's place in it. */
  private focusedControl(): [string, number] | null {
    const focused = document.activeElement;
    for (const [key, { element }] of this.made) {
      if (focused && element.contains(focused))
        return [key, controlsOf(element).indexOf(focused as HTMLElement)];
    }
    return null;
  }

  /** A row made anew must not throw a keyboard's user back to the page's start. */
  private focusAgain(focus: [string, number] | null): void {
    const element = focus && this.made.get(focus[0])?.element;
    if (!element || element.contains(document.activeElement)) return;
    const controls = controlsOf(element).slice(focus[1]);
    // A key held down must not say yes to the question that it has just opened.
    const next = controls.find((control) => !control.classList.contains('danger'));
    (next ?? controlsOf(element).at(-1))?.focus({ preventScroll: true });
  }
}

function controlsOf(element: HTMLElement): HTMLElement[] {
  return [...element.querySelectorAll<HTMLElement>('button, select, input')];
}
