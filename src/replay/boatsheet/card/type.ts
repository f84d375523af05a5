/*
 * Shows a boat's type as plain text, or for editors as a button that opens a list of choices. The
 * three public elements are placed by the owner, as the list sits apart from the text and the
 * button. `render` sets them for a boat, and `setOpen` keeps the list and the button's
 * `ariaExpanded` in step.
 */
import { make, setText } from '#base/elements';
import { TYPE_CHOICES, typeKeyOf } from '#session/roster/boattypes';
import type { RosterEntry } from '#session/types';
import { t } from '#texts/lang';
import type { ReplayPage } from '../../page';

/** What kind of boat it is; an editor can say better. */
export class BoatType {
  readonly text = make('span');
  readonly button = make('button', { type: 'button', className: 'link', ariaExpanded: 'false' });
  readonly choices = make('fieldset', { className: 'chips', hidden: true });
  /**
   * Made once; `render` only renews their texts and pressed states.
   */
  private readonly chips = TYPE_CHOICES.map((choice) => ({
    choice,
    chip: make('button', { type: 'button', className: 'chip' }),
  }));
  private info: RosterEntry | null = null;

  constructor(private readonly page: ReplayPage) {
    this.choices.append(...this.chips.map(({ chip }) => chip));
    for (const { choice, chip } of this.chips) chip.onclick = () => this.pick(choice.key);
    this.button.onclick = () => {
      // `ariaExpanded` itself holds whether the list is open, so there is no second flag to keep.
      this.setOpen(this.button.ariaExpanded !== 'true');
      // On opening, the focus goes to the current type. On closing, the chip is hidden and cannot
      // take it.
      this.choices.querySelector<HTMLElement>('[aria-pressed="true"]')?.focus();
    };
  }

  render(info: RosterEntry): void {
    this.info = info;
    const mayEdit = this.page.editing?.rights ?? false;
    const current = typeKeyOf(info);
    // The boat's own class goes before the general label of its type, and the button stays without
    // a name when neither is found.
    const label = info.cls || TYPE_CHOICES.find(({ key }) => key === current)?.label || '';
    // Readers see the text only when there is a class; editors get the button instead, even
    // without one.
    this.text.hidden = mayEdit || !info.cls;
    setText(this.text, info.cls);
    this.button.hidden = !mayEdit;
    setText(this.button, `${label} ▾`);
    this.button.title = t('Change the boat type (this session only)');
    this.choices.ariaLabel = t('Boat type');
    for (const { choice, chip } of this.chips) {
      setText(chip, choice.label);
      chip.ariaPressed = String(choice.key === current);
    }
    // Closes a list left open when the rights are gone. For an editor an open list survives a new
    // render.
    if (!mayEdit) this.close();
  }

  close(): void {
    this.setOpen(false);
  }

  private setOpen(isOpen: boolean): void {
    this.choices.hidden = !isOpen;
    this.button.ariaExpanded = String(isOpen);
  }

  private pick(key: string): void {
    this.close();
    // The pressed chip has just been hidden with the list, so the focus needs a visible place to
    // go.
    this.button.focus();
    // `saveType` shows the new type, and says by itself whether it was saved.
    if (this.info) void this.page.editing?.saveType(this.info.id, key);
  }
}
