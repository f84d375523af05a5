import { readStored, writeStored } from '#base/storage';
import { layersFromAddress, validLayers } from '#views/layers/choice';
import type { TailLength } from '#views/tails';

/** How the viewer likes the replay. All texts, as an address and the storage carry them. */
export interface Prefs {
  /** What the track colours mean. */
  track: 'boat' | 'speed' | 'tack' | 'man' | 'acc' | 'off';
  /** Track length behind each boat, minutes. */
  tail: TailLength;
  units: 'kn' | 'ms' | 'kmh';
  labels: '0' | '1';
  /** Distance rings. */
  rings: '0' | '1';
  /** The course's marks and lines. */
  marks: '0' | '1';
  names: 'real' | 'fun';
  /** Water layers: "auto" for the session's own choice, else a list of ids; empty for none. */
  layers: string;
}

type Choice = Exclude<keyof Prefs, 'layers'>;

/** The values of each preference; the first is the default. */
const CHOICES: { [Key in Choice]: readonly Prefs[Key][] } = {
  track: ['boat', 'speed', 'tack', 'man', 'acc', 'off'],
  tail: ['2', '0', '10', 'all'],
  units: ['kn', 'ms', 'kmh'],
  labels: ['1', '0'],
  rings: ['0', '1'],
  marks: ['1', '0'],
  names: ['real', 'fun'],
};

const STORAGE_KEY = 've3d.prefs';

/** The address first, then what this browser stored, then the defaults. `get` answers an address key's value. */
export function readPrefs(get: (key: string) => string): Prefs {
  const stored = storedPrefs();
  const choose = <Key extends Choice>(key: Key): Prefs[Key] => {
    const values = CHOICES[key];
    const named = (text: unknown) => values.find((value) => value === text);
    return named(get(key)) ?? named(stored[key]) ?? values[0]!;
  };
  return {
    track: choose('track'),
    tail: choose('tail'),
    units: choose('units'),
    labels: choose('labels'),
    rings: choose('rings'),
    marks: choose('marks'),
    layers: layersFromAddress(get('layers')) ?? (validLayers(stored.layers) ? stored.layers : 'auto'),
    names: choose('names'),
  };
}

/** False when this browser keeps nothing. */
export function savePrefs(prefs: Prefs): boolean {
  return writeStored(STORAGE_KEY, JSON.stringify(prefs));
}

function storedPrefs(): Partial<Record<keyof Prefs, unknown>> {
  try {
    const stored: unknown = JSON.parse(readStored(STORAGE_KEY) ?? '');
    return typeof stored === 'object' && stored ? stored : {};
  } catch {
    return {};
  }
}
