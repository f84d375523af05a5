import { loadRoster } from '#session/roster';
import { isStation } from '#session/roster/boattypes';
import type { RosterEntry } from '#session/types';
import type { ReplayPage } from '../page';

/** Draws boats that joined since the last read; answers their ids. `history`: they bring whole tracks with them. */
export async function refreshRoster(page: ReplayPage, history = false): Promise<string[]> {
  const { api, roster, tracks, clock } = page;
  const fresh = await loadRoster(api, true).catch(() => null);
  if (!fresh) return [];
  roster.hiddenBoats = fresh.hiddenBoats;
  roster.excluded = fresh.excluded;

  const joined = fresh.filter(({ id }) => !roster.some((known) => known.id === id));
  // Before the first wait: another refresh under way must not add them again.
  roster.push(...joined);
  for (const info of joined) await addBoat(page, info);
  const ids = joined.map(({ id }) => id);
  if (ids.length) {
    tracks.addBoats(ids);
    // Should that fail, they show all the same from now on: the live reads bring their newest positions.
    if (history) await tracks.reloadFor(ids, clock.t).catch(() => null);
  }
  page.hidden.apply();
  return ids;
}

async function addBoat({ fleet, tails, hidden, my }: ReplayPage, info: RosterEntry): Promise<void> {
  const boat = await fleet.addBoat(info);
  if (boat) tails.addBoat(boat);
  if (isStation(info) && info.id !== my.id) hidden.byViewer.add(info.id);
}
