import type { BoatRole } from '#session/types';
import type { ReplayPage } from '../page';

export interface FleetShown {
  visible: ReadonlySet<string>;
  /** The roster's boats are exactly those that the service counts as its fleet. */
  isWhole: boolean;
  /** Differs whenever the rest does. */
  key: string;
}

/** Whose bars to show: all that the viewer has not hidden. The boat list's filter hides boats from the picture only. */
export function fleetShown(page: ReplayPage): () => FleetShown {
  /** Each boat's role when first seen: the service may not count yet by one that the viewer has changed since. */
  const roles = new Map<string, BoatRole>();
  return () => {
    const { roster, hidden, my } = page;
    for (const { id, role } of roster) if (!roles.has(id)) roles.set(id, role);
    const boats = roster.filter(({ id }) => !hidden.byViewer.has(id) || id === my.id);
    const isWhole =
      !roster.excluded && roster.every(({ id, role }) => role === 'sailor' && roles.get(id) === role);
    return {
      visible: new Set(boats.map(({ id }) => id)),
      isWhole,
      key: [isWhole, ...boats.map(({ id, role }) => `${id}:${role}`)].join(),
    };
  };
}
