/*
 * Writes the phone's last report into a fold-out: the model in the summary, the known values and
 * their time below. Values that are null are left out of the line, and a boat without a phone
 * hides the whole element.
 */
import { make, setText } from '#base/elements';
import type { PhoneInfo } from '#session/types';
import { t } from '#texts/lang';
import { timeText } from '#texts/timetext';

/** What the boat's phone said of itself last. */
export class PhoneReport {
  private readonly summary = make('summary');
  private readonly line = make('p');
  readonly element = make('details', {}, this.summary, this.line);

  render(phone: PhoneInfo | null): void {
    this.element.hidden = !phone;
    if (!phone) return;
    const { model, codename, at } = phone;
    const name = codename ? `${model} (${codename})` : model;
    // Without a model the summary is just "Phone", and a codename alone is not shown.
    setText(this.summary, model ? t('Phone: {model}', { model: name }) : t('Phone'));
    const when =
      at === null
        ? t('its last report, not this moment')
        : t('its last report, {time}, not this moment', { time: globalThis.TF?.time(at) ?? timeText(at) });
    // `reportOf` gives an empty text when nothing is known, which becomes "no report".
    setText(this.line, `${reportOf(phone) || t('no report')} — ${when}`);
  }
}

function reportOf({ scr, battery, tempC, clkMs }: PhoneInfo): string {
  const known: string[] = [];
  if (scr !== null) known.push(scr ? t('screen on') : t('screen off'));
  // Rounded apart from the null check, so that 0 % and 0 °C still count as known.
  const p = battery === null ? null : Math.round(battery);
  const c = tempC === null ? null : Math.round(tempC);
  if (p !== null && c !== null) known.push(t('battery {p} %, {c} °C', { p, c }));
  else if (p !== null) known.push(t('battery {p} %', { p }));
  else if (c !== null) known.push(t('battery {c} °C', { c }));
  if (clkMs !== null) {
    // The sign is written separately from the absolute value: −1234 ms reads "−1.23", and 0 reads
    // "+0.00".
    const d = `${clkMs < 0 ? '−' : '+'}${(Math.abs(clkMs) / 1000).toFixed(2)}`;
    known.push(t('clock {d} s against GPS', { d }));
  }
  return known.join(' · ');
}
