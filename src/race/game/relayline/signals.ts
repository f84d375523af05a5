import { t } from '#texts/strings';

/** All that players can say to one another; only the index crosses the network. */
export const SIGNALS = [
  'sig_starboard',
  'sig_protest',
  'sig_room',
  'sig_hold',
  'sig_sorry',
  'sig_goodRace',
  'sig_go',
  'sig_hi',
] as const;

export function signalText(index: number): string {
  const key = SIGNALS[index];
  return key ? t(key) : '';
}
