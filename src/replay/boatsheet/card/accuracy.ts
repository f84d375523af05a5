/*
 * Turns an accuracy entry into a cell of the boat card. `accuracyCell` looks the entry up and
 * decides which text is the label; `accWords` finds the value and the words, and can be tested
 * without a lookup.
 */
import { type Cell, MISSING } from '#base/cells';
import { finiteNumber } from '#base/numbers';
import { type Accuracy, type AccuracyEntry, accuracyText } from '#session/accuracy';
import { t } from '#texts/lang';
import { timeText } from '#texts/timetext';

/** A fix further off than this is named by its time, ms. */
const NEAR_MS = 10_000;

/**
 * Functions rather than texts, so that `t` runs at each reading and follows the language. A method
 * that is not listed is shown by its raw name.
 */
const METHODS: ReadonlyMap<string, () => string> = new Map([
  ['ppk-upload-v1', () => t('precise (PPK)')],
  ['litpos-diff-v1', () => t('corrected (differential)')],
  ['phone-gps-v1', () => t('live GPS, smoothed')],
  ['phone-gps-v2', () => t('live GPS, smoothed')],
  ['phone-raw', () => t('live GPS')],
  ['spp-v1', () => t('raw GNSS, no base')],
]);

/** How well a boat's position is known; null while that is on its way. */
export function accuracyCell(accuracy: Accuracy, boat: string, at: number): Cell | null {
  // Undefined and null differ here: undefined gives no cell yet, while null goes on to "no fix
  // near this moment".
  const entry = accuracy.entryAt(boat, at);
  if (entry === undefined) return null;
  const { value, words } = accWords(entry, at);
  // A measured accuracy is labelled with its method, such as "±62 cm" over "precise (PPK)".
  // Without one the label is plain "position" and the words become the reason.
  return value === MISSING ? { label: t('position'), value, why: words } : { label: words, value };
}

export function accWords(
  entry: AccuracyEntry | null | undefined,
  at: number,
): { value: string; words: string } {
  if (!entry) return { value: MISSING, words: t('no fix near this moment') };
  const sigma = finiteNumber(entry.sigma_m);
  const fix = finiteNumber(entry.t_ms);
  const method = entry.algo ? (METHODS.get(entry.algo)?.() ?? entry.algo) : t('position');
  let words = sigma === null ? `${method}, ${t('accuracy not measured')}` : method;
  // The distance counts both ways, as the nearest fix may lie after the playhead.
  if (fix !== null && Math.abs(fix - at) > NEAR_MS) {
    words += ` · ${t('fix {time}', { time: timeText(fix, { sec: true }) })}`;
  }
  return { value: sigma === null ? MISSING : accuracyText(sigma), words };
}
