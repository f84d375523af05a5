import { t } from '#texts/lang';

/** The water layers; every list of them keeps this order. */
export const LAYER_IDS = ['grid', 'lay', 'zone', 'line', 'wind', 'gap'] as const;
export type LayerId = (typeof LAYER_IDS)[number];

/** In the page's language as of each reading. */
export const LAYER_LABELS: Readonly<Record<LayerId, string>> = {
  get grid() {
    return t('Grid');
  },
  get lay() {
    return t('Laylines');
  },
  get zone() {
    return t('Zones');
  },
  get line() {
    return t('Start line');
  },
  get wind() {
    return t('Wind');
  },
  get gap() {
    return t('Gap');
  },
};

/** The viewer chose nothing: a session with a course shows these, any other none. */
const AUTO = 'auto';
const AUTO_LAYERS: readonly LayerId[] = ['grid', 'lay', 'zone'];

/** Whether a value may be kept as the viewer's choice: "auto", or a list of ids with nothing for no layer. */
export function validLayers(value: unknown): value is string {
  if (typeof value !== 'string') return false;
  return value === AUTO || value === '' || value.split(',').every(isLayerId);
}

/** The choice that an address's value stands for; null when it says nothing. */
export function layersFromAddress(value: string | null | undefined): string | null {
  if (value === '0' || value === 'off') return '';
  return serializeLayers(layersIn(value ?? '')) || null;
}

/** The address's value for a choice; null when it needs none. */
export function layersToAddress(stored: string | null | undefined): string | null {
  if (stored === AUTO || stored === null || stored === undefined) return null;
  return stored || '0';
}

export function effectiveLayers(stored: string | null | undefined, hasCourse: boolean): Set<LayerId> {
  if (stored !== AUTO && stored !== null && stored !== undefined) return layersIn(stored);
  return new Set(hasCourse ? AUTO_LAYERS : []);
}

export function serializeLayers(layers: ReadonlySet<LayerId>): string {
  return LAYER_IDS.filter((id) => layers.has(id)).join(',');
}

function layersIn(list: string): Set<LayerId> {
  return new Set(list.split(',').filter(isLayerId));
}

function isLayerId(word: string): word is LayerId {
  return (LAYER_IDS as readonly string[]).includes(word);
}
