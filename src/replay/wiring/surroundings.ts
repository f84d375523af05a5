/*
 * Adds splashes, crew jolts and the venue to a page that already has its scene, and returns before
 * the loads it starts are done. A query value of 0 turns a part off. The venue's credits are
 * written once it settles, and again on each change of language.
 */
import { Splash } from '#world/fleet/splash';
import { buildVenue } from '#world/venue/venue';
import { writeCredits } from '../chrome/foot';
import { isNarrow } from '../chrome/narrow';
import type { Component } from '../laterparts';
import { CrewJolts } from '../live/jolts';
import type { ReplayPage } from '../page';

/** What makes the picture complete: none of it is waited for, and the query can switch each off. */
export function makeSurroundings(page: ReplayPage): Component {
  const query = new URLSearchParams(location.search);
  const isOn = (key: string) => query.get(key) !== '0';

  if (isOn('splash') && !matchMedia('(prefers-reduced-motion: reduce)').matches) {
    page.fleet.splash = new Splash(page.view.scene);
  }
  if (isOn('jolts')) {
    page.jolts = new CrewJolts(page);
    void page.jolts.load();
  }

  // Does nothing until the venue has settled, so an early change of language is harmless.
  let credit = () => {};
  const { api, projector, view, center } = page;
  const lite = matchMedia('(pointer: coarse)').matches || isNarrow();
  // A failed venue becomes null, so the credits are still written.
  page.venue = buildVenue(api, projector, view.scene, isOn('buildings') ? center : null, { lite }).catch(
    (error) => {
      console.warn('No venue', error);
      return null;
    },
  );
  void page.venue.then((venue) => {
    credit = () => writeCredits(venue, isOn('buildings'));
    credit();
  });
  return { relang: () => credit() };
}
