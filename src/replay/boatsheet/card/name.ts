/*
 * Shows a boat's name and swaps it for a form while an editor changes it. Saving goes through
 * `Renames`, which calls `page.editing` and keeps the steps for undo and redo, so `render` asks it
 * which of the two buttons to show. `edit` opens the form and takes the Escape key; `close` undoes
 * both, and `finish` also puts the focus back on the pen.
 */
import { make, setText } from '#base/elements';
import type { RosterEntry } from '#session/types';
import { t } from '#texts/lang';
import { takeEscape } from '../../chrome/escape';
import type { ReplayPage } from '../../page';
import { Renames, type Way } from './renames';

const LONGEST = 60;

/** The boat's name; an editor can change it for this session. */
export class BoatName {
  readonly element = make('div', { className: 'name' });
  private readonly name = make('b');
  private readonly pen = iconButton('✎');
  private readonly undo = iconButton('↶');
  private readonly redo = iconButton('↷');
  private readonly shown = make('div', {}, this.name, this.pen, this.undo, this.redo);
  private readonly field = make('input', { maxLength: LONGEST, autocomplete: 'off', spellcheck: false });
  private readonly save = iconButton('✓', 'submit');
  private readonly cancel = iconButton('✕');
  private readonly form = make('form', { hidden: true }, this.field, this.save, this.cancel);
  private readonly renames: Renames;
  private info: RosterEntry | null = null;
  /**
   * Does nothing until the first edit, because `close` is also called when no form was ever
   * opened.
   */
  private giveBackEscape = () => {};

  constructor(private readonly page: ReplayPage) {
    // Without `page.editing` the answer is false, which `Renames` takes as a refused save and so
    // records no step.
    this.renames = new Renames(async (id, name) => (await page.editing?.rename(id, name)) ?? false);
    this.element.append(this.shown, this.form);
    this.pen.onclick = () => this.edit();
    this.undo.onclick = () => void this.step('undo');
    this.redo.onclick = () => void this.step('redo');
    this.cancel.onclick = () => this.finish();
    this.form.onsubmit = (event) => {
      // Keeps the browser from sending the form and loading the page anew.
      event.preventDefault();
      void this.rename(this.field.value.trim());
    };
    // Keeps typed keys from reaching key handlers further up the page.
    this.field.onkeydown = (event) => event.stopPropagation();
  }

  render(info: RosterEntry): void {
    this.info = info;
    setText(this.name, info.name);
    const mayRename = this.page.editing?.canRename() ?? false;
    this.pen.hidden = !mayRename;
    this.pen.ariaLabel = t('Rename this boat');
    this.pen.title = t('Rename this boat (this session only)');
    // Null means no step that way, while an empty name is a real step back to the default name.
    // That is why the buttons are hidden on null and not on any falsy value.
    const back = this.renames.next(info.id, 'undo');
    const forth = this.renames.next(info.id, 'redo');
    this.undo.hidden = !mayRename || back === null;
    this.undo.ariaLabel = t('Undo the rename');
    this.undo.title = t('Undo: back to {name}', { name: quoted(back) });
    this.redo.hidden = !mayRename || forth === null;
    this.redo.ariaLabel = t('Redo the rename');
    this.redo.title = t('Redo: {name}', { name: quoted(forth) });
    this.field.ariaLabel = t('Boat name in this session (empty = the default name)');
    this.save.ariaLabel = t('Save the name');
    this.save.title = t('Save');
    this.cancel.ariaLabel = t('Cancel');
    this.cancel.title = t('Cancel');
  }

  /** Leaves the name as it is. */
  close(): void {
    // Leaves the focus alone, since the whole card may be going away; `finish` is for when the
    // editor stays on it.
    this.giveBackEscape();
    this.form.hidden = true;
    this.shown.hidden = false;
  }

  private edit(): void {
    if (!this.info) return;
    this.field.value = this.info.name;
    // Shown when the field is emptied.
    this.field.placeholder = this.info.id;
    this.form.hidden = false;
    this.shown.hidden = true;
    // Works only once the form is visible, so it comes after the swap.
    this.field.select();
    this.giveBackEscape = takeEscape(() => this.finish());
  }

  private finish(): void {
    this.close();
    this.pen.focus();
  }

  private async rename(to: string): Promise<void> {
    // Held in a local, as the card may move on to another boat during the save.
    const { info } = this;
    this.finish();
    // Compared with the name as shown, so saving an untouched field does not turn a default name
    // into a chosen one.
    if (!info || to === info.name) return;
    // The step starts from the chosen name and not the shown one: a boat without a chosen name
    // gets an empty `from`, and undo then returns it to its default.
    await this.renames.rename(info.id, info.crew.display_name ?? '', to);
    this.refresh();
  }

  private async step(way: Way): Promise<void> {
    if (!this.info) return;
    await this.renames.step(this.info.id, way);
    this.refresh();
    // The pressed button is gone when there is nothing more to undo or redo.
    if (this[way].hidden) this.pen.focus();
  }

  private refresh(): void {
    // Renders the boat on show now, which after a save may be another than the renamed one.
    if (this.info) this.render(this.info);
  }
}

/**
 * Null and empty read alike here, but the title made from null sits on a hidden button.
 */
function quoted(name: string | null): string {
  return name ? t('“{name}”', { name }) : t('the default name');
}

function iconButton(textContent: string, type: 'button' | 'submit' = 'button'): HTMLButtonElement {
  return make('button', { type, textContent, className: 'icon' });
}
