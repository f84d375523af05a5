import { make } from '#base/elements';
import { t } from '#texts/lang';
import { ask } from './service';

/** Whether shared replays show the viewer's e-mail. Out of sight until the service has said what it is. */
export class ProfileRow {
  readonly element = make('fieldset', { hidden: true });
  private readonly label = make('b');
  private readonly chips = [true, false].map((isOn) => ({ isOn, chip: make('button', { type: 'button' }) }));
  private readonly note = make('p');

  constructor(private readonly token: string) {
    this.element.append(this.label, ...this.chips.map(({ chip }) => chip), this.note);
    for (const { isOn, chip } of this.chips) {
      chip.onclick = () => this.ask({ method: 'PUT', body: { share_email_on_replays: isOn } });
    }
    this.relang();
    void this.ask();
  }

  relang(): void {
    this.label.textContent = t('Show my e-mail on shared replays');
    this.element.ariaLabel = this.label.textContent;
    for (const { isOn, chip } of this.chips) chip.textContent = isOn ? t('On') : t('Off');
    this.note.textContent = t(
      'Shared replays show your name and club, so a parent knows whom to ask. Your e-mail only when this is on.',
    );
  }

  /** Shows what the service answers; without an answer all stays as it was. */
  private async ask(change: { method?: string; body?: unknown } = {}): Promise<void> {
    const path = '/v1/auth/profile';
    const options = { ...change, token: this.token };
    const profile = await ask<{ share_email_on_replays?: boolean } | null>(path, options).catch(() => null);
    if (!profile) return;
    for (const { isOn, chip } of this.chips) {
      chip.ariaPressed = String(isOn === (profile.share_email_on_replays === true));
    }
    this.element.hidden = false;
  }
}
