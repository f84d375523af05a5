/*
 * Turns raw boat numbers into labelled cells for the card and for the columns of the comparison.
 * Null stands for an unknown number and ends up as `MISSING`, while zero is a real value and is
 * shown as one. The small formatters at the end keep to that rule, so both layouts show the same
 * number alike.
 */
import { type Cell, MISSING } from '#base/cells';
import { wrap360 } from '#base/geo';
import { fmtDuration } from '#base/units';
import type { CardValues } from '#race/recorded/card';
import { type AccuracyEntry, accuracyText } from '#session/accuracy';
import { t } from '#texts/strings';
import { fmtKnots } from '../format';

/** How a position was found. */
const METHODS: Readonly<Record<string, string>> = {
  'ppk-upload-v1': 'cdPpk',
  'litpos-diff-v1': 'cdDiff',
  'phone-gps-v1': 'cdGps',
  'phone-gps-v2': 'cdGps',
  'phone-raw': 'cdGps',
  'spp-v1': 'cdRaw',
};

export interface Subject {
  isMe: boolean;
  /** Without the wind nobody can tell a tack from another turn. */
  hasWind: boolean;
}

/** A boat's card, but for its position. */
export function cardCells(numbers: CardValues, { isMe, hasWind }: Subject): Cell[] {
  // A negative `vmg` picks the label for downwind and its size alone is shown. `vmg &&
  // Math.abs(vmg)` passes null on to `speed` as it is, where `Math.abs` would make it 0.
  const { sog, hdg, vmg, heel, dist, moving, top, turns } = numbers;
  const knowsTacks = isMe || hasWind;
  return [
    { label: t('cdSpeed'), ...speed(sog) },
    { label: t('cdHeading'), value: degrees(hdg) },
    { label: t(vmg === null ? 'cdVmg' : vmg < 0 ? 'cdVmgDown' : 'cdVmgUp'), ...speed(vmg && Math.abs(vmg)) },
    { label: t('cdHeel'), value: heelText(heel) },
    { label: t(isMe ? 'cdDistMe' : 'cdDist'), ...metres(dist) },
    { label: t('cdMoving'), value: time(moving) },
    { label: t('cdTop'), ...speed(top) },
    { label: t(knowsTacks ? 'cdMan' : 'cdTurns'), value: knowsTacks ? counts(numbers) : String(turns) },
  ];
}

/** The same numbers for a column beside another boat's. */
export function columnOf(numbers: CardValues, { isMe, hasWind }: Subject): Cell[] {
  // The order and number of cells must not depend on the boat: the comparison pairs two columns by
  // index and takes the labels from the player's. So the direction goes into the value as an
  // arrow, and unknown tacks leave a gap instead of another label.
  const { sog, hdg, vmg, heel, dist, moving, top } = numbers;
  const toWind = speed(vmg && Math.abs(vmg));
  if (vmg !== null) toWind.value = `${vmg < 0 ? '▼' : '▲'} ${toWind.value}`;
  return [
    { label: t('cdSpeed'), ...speed(sog) },
    { label: t('cdHeading'), value: degrees(hdg) },
    { label: t('cdVmg'), ...toWind },
    { label: t('cdHeel'), value: heelText(heel) },
    { label: t('cdDistSince'), ...metres(dist) },
    { label: t('cdMoving'), value: time(moving) },
    { label: t('cdTop'), ...speed(top) },
    { label: t('cdMan'), value: isMe || hasWind ? counts(numbers) : MISSING },
  ];
}

export function positionCell(entry: AccuracyEntry | null): Cell {
  if (!entry) return { label: t('cdNoFix'), value: MISSING };
  const { sigma_m, algo } = entry;
  // `hasOwn` keeps a name such as `toString` from finding something inherited. An unlisted or
  // absent method gets the general label.
  const method = (algo && Object.hasOwn(METHODS, algo) && METHODS[algo]) || 'cdPos';
  // `isFinite` turns down null and undefined as well, which is why the `!` can stand.
  return { label: t(method), value: Number.isFinite(sigma_m) ? accuracyText(sigma_m!) : MISSING };
}

export function speed(mps: number | null): Pick<Cell, 'value' | 'unit'> {
  return mps === null ? { value: MISSING } : { value: fmtKnots(mps), unit: 'kn' };
}

export function degrees(angle: number | null): string {
  // Rounding can reach the full circle: 359.7 becomes 360, and the remainder makes it 0°.
  return angle === null ? MISSING : `${Math.round(wrap360(angle)) % 360}°`;
}

function heelText(heel: number | null): string {
  return heel === null ? MISSING : `${Math.round(heel)}°`;
}

function metres(m: number | null): Pick<Cell, 'value' | 'unit'> {
  if (m === null) return { value: MISSING };
  // The unit is chosen before rounding, so 999.6 shows as 1000 m and 1000 as 1.00 km.
  return m < 1000
    ? { value: String(Math.round(m)), unit: 'm' }
    : { value: (m / 1000).toFixed(2), unit: 'km' };
}

function time(seconds: number | null): string {
  return seconds === null ? MISSING : fmtDuration(seconds);
}

function counts({ tacks, gybes }: CardValues): string {
  return `${tacks} · ${gybes}`;
}
