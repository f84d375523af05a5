import { readStored, writeStored } from '#base/storage';
import { HUD_UNITS, type SpeedUnit } from './format';
import { HUD_ALL, type Metric } from './metrics';

/** The screen's pages, in the order in which the upper side key turns them. */
const HUD_LAYOUTS = ['speed', 'heading', 'wind', 'stack'] as const;
export type HudLayout = (typeof HUD_LAYOUTS)[number];

/** Pictures a second that the player can ask for. */
export const HUD_HZ = [1, 5, 10] as const;

/** How many numbers stand one above the other. */
export const MOST_KEYS = 3;

export const PRESETS: readonly { label: string; keys: readonly Metric[] }[] = [
  { label: 'ph_p_cruise', keys: ['speed', 'heading', 'time'] },
  { label: 'ph_p_start', keys: ['dtl', 'burn', 'speed'] },
  { label: 'ph_p_upwind', keys: ['vmg', 'heel', 'heading'] },
];

export interface PhoneSettings {
  /** From the top down. */
  keys: readonly Metric[];
  layout: HudLayout;
  /** Null follows the game. */
  unit: SpeedUnit | null;
  hz: number;
}

const STORE_KEY = 'ventrellorace.phone.v1';
const DEFAULT_KEYS: readonly Metric[] = ['speed', 'heading', 'heel'];

/** Anything stored that makes no sense falls back by itself and leaves the rest. */
export function readSettings(): PhoneSettings {
  const stored = storedRecord();
  const keys = Array.isArray(stored.keys) ? stored.keys : [];
  return {
    keys: keys.length && keys.every((key) => isOneOf(HUD_ALL, key)) ? keys.slice(-MOST_KEYS) : DEFAULT_KEYS,
    layout: isOneOf(HUD_LAYOUTS, stored.layout) ? stored.layout : 'stack',
    unit: isOneOf(HUD_UNITS, stored.unit) ? stored.unit : null,
    hz: isOneOf(HUD_HZ, stored.hz) ? stored.hz : 10,
  };
}

export function storeSettings({ keys, layout, unit, hz }: PhoneSettings): void {
  writeStored(STORE_KEY, JSON.stringify({ keys, layout, unit, hz }));
}

export function nextHudLayout(layout: HudLayout): HudLayout {
  return after(HUD_LAYOUTS, layout);
}

/** Knots for anything that is no unit. */
export function nextHudUnit(unit: string | null): SpeedUnit {
  return after(HUD_UNITS, unit);
}

/** A choice with one metric put in, pushing out the oldest, or taken out. */
export function toggled(keys: readonly Metric[], metric: Metric): Metric[] {
  if (keys.includes(metric)) return keys.filter((key) => key !== metric);
  return [...keys, metric].slice(-MOST_KEYS);
}

function after<One>(list: readonly One[], one: unknown): One {
  return list[(list.indexOf(one as One) + 1) % list.length]!;
}

function isOneOf<One>(list: readonly One[], value: unknown): value is One {
  return list.includes(value as One);
}

function storedRecord(): Record<string, unknown> {
  try {
    return Object(JSON.parse(readStored(STORE_KEY) ?? '{}'));
  } catch {
    return {};
  }
}
