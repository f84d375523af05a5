import { finiteNumber } from '#base/numbers';
import type { WindReading } from '#session/types';

/** What stands behind a station wind. */
export interface StationSource {
  label: string;
  /** Measured by stations; otherwise worked out by a weather model. */
  isMeasured: boolean;
  stations: Station[];
  /** The nearer a station, the more it counts. */
  isByDistance: boolean;
  /** Epoch ms of the reading. */
  readAt: number | null;
  /** An older reading stands in, as no newer one came. */
  isHeld: boolean;
}

export interface Station {
  name: string;
  km: number | null;
  /** 0 to 1. */
  weight: number | null;
}

type Row = Record<string, unknown>;

/** Takes a reading's source from the answer that it came with. */
export function sourceOf({ raw, label }: Pick<WindReading, 'raw' | 'label'>): StationSource {
  const wind = (raw.wind ?? {}) as Row;
  const weights = listOf(wind.weights).filter((row): row is Row => typeof row === 'object' && row !== null);
  return {
    label,
    isMeasured: raw.measured !== false,
    stations: weights.length
      ? weights.map(({ name, station_id, km, w }) => ({
          name: String(name || station_id || ''),
          km: finiteNumber(km),
          weight: finiteNumber(w),
        }))
      : listOf(raw.names).map((name) => ({ name: String(name), km: null, weight: null })),
    isByDistance: wind.method === 'idw',
    readAt: finiteNumber(wind.reading_t_ms),
    isHeld: wind.held === true,
  };
}

function listOf(value: unknown): unknown[] {
  return Array.isArray(value) ? value : [];
}
