/** One row of a list that is drawn again and again. */
export interface Row {
  /** Who it is. */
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

  show(rows: readonly Row[]): void {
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
    const controls = controlsOf(element);
    (controls[focus[1]] ?? controls.at(-1))?.focus();
  }
}

function controlsOf(element: HTMLElement): HTMLElement[] {
  return [...element.querySelectorAll<HTMLElement>('button, select, input')];
}
