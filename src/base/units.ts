type UnitKind = 'kn' | 'ms' | 'kmh';

export interface Units {
  kind: UnitKind;
  speedUnit: string;
  /** m/s as text in the unit, without the unit. */
  speed(mps: number): string;
  /** Metres as text with its unit, m or km. */
  dist(metres: number): string;
}

const SPEED_UNITS: Record<UnitKind, { label: string; perMps: number }> = {
  kn: { label: 'kn', perMps: 1.943844 },
  ms: { label: 'm/s', perMps: 1 },
  kmh: { label: 'km/h', perMps: 3.6 },
};

/** What one m/s is in the unit of a setting. */
export function speedFactor(setting?: string | null): number {
  return SPEED_UNITS[unitKind(setting)].perMps;
}

/** Knots, unless the setting says otherwise. */
function unitKind(setting?: string | null): UnitKind {
  return setting === 'ms' || setting === 'kmh' ? setting : 'kn';
}

export function makeUnits(setting?: string | null): Units {
  const kind = unitKind(setting);
  const { label, perMps } = SPEED_UNITS[kind];
  return {
    kind,
    speedUnit: label,
    speed: (mps) => (mps * perMps).toFixed(1),
    dist: (metres) => (metres < 999.5 ? `${Math.round(metres)} m` : `${(metres / 1000).toFixed(1)} km`),
  };
}

/** A moment's distance from now: "+0:40", "−1:02:05". */
export function fmtOffset(ms: number): string {
  const total = Math.round(Math.abs(ms) / 1000);
  const hours = Math.floor(total / 3600);
  const minutes = Math.floor((total % 3600) / 60);
  const seconds = String(total % 60).padStart(2, '0');
  const sign = ms < 0 ? '−' : '+';
  return hours > 0
    ? `${sign}${hours}:${String(minutes).padStart(2, '0')}:${seconds}`
    : `${sign}${minutes}:${seconds}`;
}

/** "41:20", "1:05:20". */
export function fmtDuration(seconds: number): string {
  return fmtOffset(Math.max(0, seconds) * 1000).slice(1);
}
