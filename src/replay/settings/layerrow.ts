import { t } from '#texts/lang';
import { serializeLayers } from '#views/layers/choice';
import type { ReplayPage } from '../page';
import { ChipRow } from './chiprow';
import { LAYERS } from './choices';

/** Those of the water layers that make sense without a course. */
const ANYWHERE = ['grid', 'wind'];

/** Any number of the water layers. The first change starts from what the session showed by itself. */
export function layerRow({ layers }: ReplayPage, hasCourse: () => boolean, choose: (list: string) => void) {
  return new ChipRow({
    label: () => t('Water layers'),
    choices: LAYERS,
    isOn: (id) => layers.layerSet().has(id),
    choose(id) {
      const chosen = new Set(layers.layerSet());
      if (!chosen.delete(id)) chosen.add(id);
      choose(serializeLayers(chosen));
    },
    isOffered: (id) => hasCourse() || ANYWHERE.includes(id),
  });
}
