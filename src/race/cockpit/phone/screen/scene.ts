import type { t } from '#texts/strings';
import type { PhoneHudData } from '../data';
import { hudFmt, type SpeedUnit, type Written } from '../format';
import type { Metric, Trip } from '../metrics';
import type { PhoneSettings } from '../settings';

/** All that one picture of the screen is painted from. */
export interface Scene extends PhoneSettings {
  data: PhoneHudData;
  trip: Trip;
  /** The wind's shift as `WindShift` tells it. */
  shift: number;
  /** The one in use. */
  unit: SpeedUnit;
  /** The number that fills the whole screen. */
  zoom: Metric | null;
  /** The choice in the open picker. */
  edit: readonly Metric[] | null;
  t: typeof t;
}

export function written({ trip, data, unit }: Scene, metric: Metric): Written {
  return hudFmt(metric, trip.value(metric, data), unit);
}

export function labelOf({ t }: Scene, metric: Metric): string {
  return t(`ph_k_${metric}`).toUpperCase();
}
