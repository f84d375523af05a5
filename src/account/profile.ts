/*
 * Holds a two-button switch for one setting of the profile and keeps it in step with the service.
 * Construction starts a read, and `show` reveals the fieldset once that succeeds; if it fails, the
 * row stays hidden. A press queues a change behind the earlier ones, and the buttons move only
 * when a profile comes back.
 */
import { make } from '#base/elements';
import { t } from '#texts/lang';
import { change, type Held } from './change';
import { ask } from './service';

const PATH = '/v1/auth/profile';
const FIELD = 'share_email_on_replays';

/** Whether shared replays show the viewer's e-mail. Out of sight until the service has said what it is. */
export class ProfileRow {
  readonly element = make('fieldset', { hidden: true });
  private readonly label = make('b');
  private readonly chips = [true, false].map((isOn) => ({ isOn, chip: make('button', { type: 'button' }) }));
  private readonly note = make('p');
  private lastChange: Promise<void> = Promise.resolve();

  constructor(private readonly token: string) {
    this.element.append(this.label, ...this.chips.map(({ chip }) => chip), this.note);
    for (const { isOn, chip } of this.chips) {
      chip.onclick = () => this.choose(isOn);
    }
    this.relang();
    void this.read().then(
      (profile) => this.show(profile),
      () => {},
    );
  }

  relang(): void {
    this.label.textContent = t('Show my e-mail on shared replays');
    this.element.ariaLabel = this.label.textContent;
    for (const { isOn, chip } of this.chips) chip.textContent = isOn ? t('On') : t('Off');
    this.explain();
  }

  private explain(): void {
    this.note.textContent = t(
      'Shared replays show your name and club, so a parent knows whom to ask. Your e-mail only when this is on.',
    );
  }

  /** One after the other: of two quick taps the last one counts. */
  private choose(isOn: boolean): void {
    const body = { [FIELD]: isOn };
    // Yields the profile when the service already holds the wanted value, and null when it does
    // not.
    const look = async () => {
      const profile = await this.read();
      return profile[FIELD] === isOn ? profile : null;
    };
    // Lends the note to a passing message; the function it returns puts the usual explanation
    // back.
    const say = (text: string) => {
      this.note.textContent = text;
      return () => this.explain();
    };
    // The last handler swallows a failure, so the chain stays resolved and a later press still
    // gets its turn.
    this.lastChange = this.lastChange
      .then(() => change(PATH, { method: 'PUT', body, token: this.token, look, say }))
      .then(
        (profile) => this.show(profile),
        // All stays as it was.
        () => {},
      );
  }

  private read(): Promise<Held> {
    return ask(PATH, { token: this.token });
  }

  private show(profile: Held): void {
    // Only an exact true counts as on: a profile without the field gives false, which presses
    // "Off" and releases "On".
    for (const { isOn, chip } of this.chips) chip.ariaPressed = String(isOn === (profile[FIELD] === true));
    this.element.hidden = false;
  }
}
