/** A part of the settings sheet. */
export interface Section {
  readonly element: HTMLElement;
  /** Brings it up to date, in place: whoever uses the keyboard stays where they are. */
  render(): void;
}
