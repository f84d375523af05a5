import type { Venue } from './pack';
import { klaipeda } from './towns/klaipeda';
import { rigaCity } from './towns/riga';
import { trakai } from './towns/trakai';

/** Every place that is drawn, in the index's order. */
export const TOWNS = {
  trakai,
  klaipeda,
  'riga-city': rigaCity,
} satisfies Record<string, () => Venue>;
