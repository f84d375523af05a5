import { Tails } from '#views/tails';
import type { ReplayPage } from '../page';

declare module '../page' {
  interface ReplayPage {
    tails: Tails;
  }
}

/** The tracks behind the boats, as the viewer likes them. */
export function makeTails(page: ReplayPage): void {
  const { view, fleet, tracks, meta, my, url } = page;
  page.tails = new Tails(view, fleet, tracks, meta, my.id);
  setTail(page, url.prefs.tail);
  page.tails.setMeaning(url.prefs.track);
  fleet.setLabels(url.prefs.labels !== '0');
}

/** How long the tracks are; the preferences keep what the tails made of it. */
export function setTail({ tails, url }: ReplayPage, minutes: string): void {
  tails.setMode(minutes);
  url.prefs.tail = tails.mode;
}
