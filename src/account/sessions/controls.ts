/*
 * Lets the viewer search by text or day, switch between all sessions and those of the boat, and,
 * as an admin, filter further. Each control writes into the reader's own `wanted` object or its
 * `ofBoat` flag, then goes through `read`, which redraws the controls and starts the request.
 * `render` only changes texts and states of elements made once.
 */
import { make } from '#base/elements';
import { t } from '#texts/lang';
import type { SignIn } from '../signin';
import { AdminFilters } from './adminfilters';
import type { SessionReader } from './reader';

const TYPING_PAUSE_MS = 300;

/** What the viewer looks for in the lists. The fields stay the same elements, so that typing is never disturbed. */
export class ListControls {
  readonly element = make('div', { className: 'controls' });
  private readonly search = make('input', { type: 'search', autocomplete: 'off', spellcheck: false });
  private readonly day = make('input', { type: 'date' });
  private readonly choice = make('fieldset', { className: 'chips' });
  private readonly all = make('button', { type: 'button' });
  private readonly ofBoat = make('button', { type: 'button' });
  private readonly admin: AdminFilters;
  private typing: ReturnType<typeof setTimeout> | undefined;

  constructor(
    private readonly reader: SessionReader,
    private readonly signIn: SignIn,
    private readonly boatName: () => string | null,
  ) {
    const { wanted } = reader;
    this.admin = new AdminFilters(signIn, wanted, () => this.read());
    this.search.oninput = () => {
      wanted.text = this.search.value;
      // Typing drops the day at once, in the field and in the search, so the delayed read goes out
      // without it.
      wanted.day = this.day.value = '';
      clearTimeout(this.typing);
      // Each input restarts the pause: inputs at 0, 100 and 200 ms lead to a single read at 500
      // ms.
      this.typing = setTimeout(() => this.read(), TYPING_PAUSE_MS);
    };
    this.day.onchange = () => {
      wanted.day = this.day.value;
      this.read();
    };
    this.all.onclick = () => this.read();
    this.ofBoat.onclick = () => this.read(true);
    this.choice.append(this.all, this.ofBoat);
    this.element.append(
      this.search,
      make('div', { className: 'day' }, this.day),
      this.choice,
      this.admin.element,
    );
  }

  /** Back to the newest. */
  clear(): void {
    const { wanted } = this.reader;
    // Setting a field from code fires no input or change event, so the read has to be started by
    // hand.
    wanted.text = wanted.day = this.search.value = this.day.value = '';
    this.read();
  }

  render(): void {
    const boat = this.boatName();
    this.search.placeholder = t('Name, code, boat or date');
    this.search.ariaLabel = t('Find a session');
    this.day.ariaLabel = t('A day');
    this.choice.ariaLabel = t('Show');
    this.all.textContent = this.signIn.user ? t('Mine') : t('Public');
    this.all.ariaPressed = String(!this.reader.ofBoat);
    this.ofBoat.textContent = t('With {name}', { name: boat });
    this.ofBoat.ariaPressed = String(this.reader.ofBoat);
    // Without a boat the text above has no name to show, and the button stays out of sight.
    this.ofBoat.hidden = boat === null;
    this.admin.render();
  }

  /** A search goes through the service's list, whatever was on show. */
  private read(ofBoat = false): void {
    // Drops a read still waiting for the typing pause. Left running, it would call `read` without
    // an argument and switch a boat list chosen meanwhile back to all sessions.
    clearTimeout(this.typing);
    this.reader.ofBoat = ofBoat;
    this.render();
    void this.reader.read();
  }
}
