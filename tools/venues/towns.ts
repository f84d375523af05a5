import type { VenueWithWaves } from '#race/sim/race';
import type { Venue } from './pack';
import { brisvane } from './towns/brisvane';
import { garda } from './towns/garda';
import { jurmala } from './towns/jurmala';
import { kaunas } from './towns/kaunas';
import { kisezers } from './towns/kisezers';
import { klaipeda } from './towns/klaipeda';
import { rigaCity } from './towns/riga';
import { rigaMouth } from './towns/rigamouth';
import { trakai } from './towns/trakai';

/** Every place that is drawn, in the index's order. A new one also needs its row in `WAVES` (`src/race/sim/race.ts`). */
export const TOWNS = {
  trakai,
  klaipeda,
  jurmala,
  kisezers,
  'riga-city': rigaCity,
  riga: rigaMouth,
  brisvane,
  garda,
  kaunas,
} satisfies Record<VenueWithWaves, () => Venue>;
