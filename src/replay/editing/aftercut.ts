import { finiteNumber } from '#base/numbers';
import { sessionCutOf, sessionStartOf } from '#session/cuts';
import { loadRoster } from '#session/roster';
import { Tracks } from '#session/tracks';
import type { Roster, SessionMeta, TrackWindow } from '#session/types';
import type { ReplayPage } from '../page';

interface Reread {
  meta: Pick<SessionMeta, 'start' | 'end' | 'cut' | 'startCut'>;
  roster: Roster;
  overview: TrackWindow;
}

/** The service answers everything differently after a cut, so all of it is read again, and shown only once it is all
 *  there. Fails where it is not, and leaves the page as it was; so does a reading that a later cut has overtaken. */
export async function rereadAfterCut(page: ReplayPage, isLatest: () => boolean): Promise<void> {
  const { tracks, timeline, tails } = page;
  page.api.cache.clear();
  const { meta, roster, overview } = await read(page);
  if (!isLatest()) return;

  Object.assign(page.meta, meta);
  page.roster.startSupported = roster.startSupported;
  for (const boat of page.roster) {
    const { cut, start } = roster.find(({ id }) => id === boat.id) ?? boat;
    Object.assign(boat, { cut, start });
  }
  await tracks.resetAll(overview);
  timeline.setBounds(meta.end, meta.start);
  tails.reset(meta.end, meta.start);
  page.addressAt = 0;
  page.components.tell('cutsChanged');
  page.wake();
}

async function read({ api, meta }: ReplayPage): Promise<Reread> {
  const [bounds, roster] = await Promise.all([
    api.json<Record<string, unknown>>('/bounds', { cache: false }),
    loadRoster(api, true),
  ]);
  const end = finiteNumber(bounds.last_fix_ms) ?? finiteNumber(bounds.stopped_at_ms) ?? meta.end;
  const first = finiteNumber(bounds.first_fix_ms) ?? finiteNumber(bounds.started_at_ms) ?? meta.start;
  const startCut = sessionStartOf(bounds);
  const cutStart = Math.max(first, startCut.eff ?? first);
  const start = cutStart < end ? cutStart : meta.start;
  const overview = await Tracks.fetchOverview(api, { start, end });
  return { meta: { start, end, cut: sessionCutOf(bounds), startCut }, roster, overview };
}
