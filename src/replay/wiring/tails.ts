import { Tails } from '#views/tails';
import type { ReplayPage } from '../page';

/** The tracks behind the boats, as the viewer likes them. */
export function makeTails(page: ReplayPage): void {
  const { view, fleet, tracks, meta, my, url } = page;
  page.tails = new Tails(view, fleet, tracks, meta, my.id);
  page.tails.setMode(url.prefs.tail);
  page.tails.setMeaning(url.prefs.track);
  fleet.setLabels(url.prefs.labels !== '0');
}
