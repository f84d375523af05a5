/*
 * Builds a labelled row of buttons from a list of choices and asks the caller's functions at every
 * render which of them are pressed or shown. The elements are made once, in the constructor, and
 * only updated afterwards, so a button keeps the keyboard focus. A click does no more than call
 * `choose`: the pressed state moves when the owner renders the row again.
 */
import { make, setText } from '#base/elements';
import type { Choice } from './choices';
import type { Section } from './section';

export interface ChipRowOptions<Value extends string> {
  label(): string;
  choices: readonly Choice<Value>[];
  isOn(value: Value): boolean;
  choose(value: Value): void;
  /** The whole row is left out while it answers false. */
  isShown?(): boolean;
  /**
   * Without this function every choice is shown.
   */
  isOffered?(value: Value): boolean;
  /** What there is to say of the choice in force; empty for nothing. */
  note?(): string;
}

/** A setting with its values side by side. */
export class ChipRow<Value extends string> implements Section {
  readonly element = make('div');
  private readonly label = make('span');
  private readonly group = make('div', { role: 'group' });
  private readonly note = make('p', { className: 'note' });
  private readonly chips: { choice: Choice<Value>; chip: HTMLButtonElement }[];

  constructor(private readonly options: ChipRowOptions<Value>) {
    this.chips = options.choices.map((choice) => ({
      choice,
      chip: make('button', {
        type: 'button',
        className: 'chip',
        onclick: () => options.choose(choice.value),
      }),
    }));
    this.group.append(...this.chips.map(({ chip }) => chip));
    this.element.append(make('div', { className: 'set-row' }, this.label, this.group), this.note);
  }

  render(): void {
    const { label, isOn, isShown, isOffered, note } = this.options;
    // The comparison with false keeps a row visible when it has no `isShown`, as the call then
    // gives undefined.
    this.element.hidden = isShown?.() === false;
    setText(this.label, label());
    this.group.ariaLabel = label();
    for (const { choice, chip } of this.chips) {
      setText(chip, choice.label());
      chip.ariaPressed = String(isOn(choice.value));
      chip.hidden = isOffered?.(choice.value) === false;
    }
    setText(this.note, note?.() ?? '');
    // Reads back the text written just before, so the two lines must keep their order.
    this.note.hidden = !this.note.textContent;
  }
}
