/** A part of the settings sheet. */
export interface Section {
  readonly element: HTMLElement;
  /** Brings it up to date, in place: whoever uses the keyboard stays where they are. */
  render(): void;
  /** The sheet opens: what could not be read last time is read again. */
  opened?(): void;
}
