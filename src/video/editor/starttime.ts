import { make } from '#base/elements';
import { t } from '#texts/lang';

const CLASS = 'start-time';

/** Offers the replay's moment, so that an editor scrubs to where the clip begins. */
export function startTimeBox(): HTMLInputElement {
  const box = make('input', { type: 'time', step: '1', className: CLASS });
  box.setAttribute('aria-label', t('Started at'));
  box.oninput = () => {
    box.dataset.typed = '1';
  };
  return box;
}

/** Follows the replay's clock, until the editor types a time. */
export function paintStartTime(row: HTMLElement, now: number): void {
  const box = row.querySelector<HTMLInputElement>(`.${CLASS}`);
  if (!box || box.dataset.typed) return;
  const time = globalThis.TF?.hms24(now) ?? '';
  if (box.value !== time) box.value = time;
}

const TIME = /^(\d\d):(\d\d)(?::(\d\d))?$/;

/** The moment at which the viewer's clock shows a typed time, on the day of `day`; null for what is no time. */
export function momentOf(typed: string, day: number): number | null {
  const [, hours, minutes, seconds = 0] = TIME.exec(typed) ?? [];
  if (hours === undefined || !globalThis.TF) return null;
  return globalThis.TF.fromWall(day, Number(hours), Number(minutes), Number(seconds));
}
