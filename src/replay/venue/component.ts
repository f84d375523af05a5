import { buildVenue, type VenueSummary } from '#world/venue/venue';
import { isPhone } from '../chrome/narrow';
import type { Component } from '../component';
import type { ReplayPage } from '../page';
import { writeCredits } from './credits';

declare module '../page' {
  interface ReplayPage {
    /** Null where none could be built. */
    venue: Promise<VenueSummary | null>;
  }
}

/** The shore and what stands on it. Nobody waits for it. */
export function makeVenue(page: ReplayPage): Component {
  const { api, projector, view, center } = page;
  const isBuilt = new URLSearchParams(location.search).get('buildings') !== '0';
  let credit = () => {};
  page.venue = buildVenue(api, projector, view.scene, isBuilt ? center : null, {
    lite: isPhone(),
    onChange: () => credit(),
  }).catch((error) => {
    console.warn('No venue', error);
    return null;
  });

  void page.venue.then((venue) => {
    credit = () => {
      // Until all of the venue is read, nobody knows what stands there.
      if (venue?.isWhole !== false) writeCredits(venue, isBuilt);
    };
    credit();
    page.wake();
  });
  return { relang: () => credit() };
}
