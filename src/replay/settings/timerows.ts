import { t } from '#texts/lang';
import { ChipRow } from './chiprow';
import { CLOCKS, ZONES } from './choices';

/** The zone and the clock in which all pages of the site show moments. They are the time display's, not this page's. */
export function timeRows(): ChipRow<string>[] {
  const isShown = () => globalThis.TF !== undefined;
  return [
    new ChipRow({
      label: () => t('Times in'),
      choices: ZONES,
      isOn: (zone) => zone === listedZone(),
      choose: (zone) => globalThis.TF?.set(zone, globalThis.TF.clock),
      isShown,
    }),
    new ChipRow<string>({
      label: () => t('Clock'),
      choices: CLOCKS,
      isOn: (clock) => clock === globalThis.TF?.clock,
      choose: (clock) => globalThis.TF?.set(globalThis.TF.tz, clock),
      isShown,
      note: () => (globalThis.TFSync?.signedIn() ? t('Saved to your account') : ''),
    }),
  ];
}

function listedZone(): string {
  return ZONES.find(({ value }) => value === globalThis.TF?.tz)?.value ?? '';
}
