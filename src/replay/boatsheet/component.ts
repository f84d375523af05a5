/*
 * Ties the boat filter and the boat sheet to the replay page, and returns the handlers for the
 * page's events.
 */
import type { Component } from '../component';
import type { ReplayPage } from '../page';
import { BoatFilter } from './filter';
import { BoatSheet } from './sheet';

declare module '../page' {
  interface ReplayPage {
    boatSheet?: BoatSheet;
  }
}

/** The list of boats, each boat's card, and the choice of who is on show. */
export function makeBoatSheet(page: ReplayPage): Component {
  const filter = new BoatFilter(page);
  const sheet = new BoatSheet(page, filter);
  page.boatSheet = sheet;
  const refresh = () => sheet.refresh();
  return {
    relang: () => sheet.relang(),
    namesChanged: refresh,
    boatsChanged: refresh,
    unitsChanged: refresh,
    rightsChanged: refresh,
    cutsChanged: refresh,
    myBoatChanged() {
      // The filter goes first, so that the sheet is redrawn with the boats that are now left out.
      filter.apply();
      refresh();
    },
    activityCame() {
      filter.activityCame();
      refresh();
    },
    boatOpened: (id) => sheet.openCard(id),
    // Comes often; the sheet itself holds back the writing.
    show: ({ now }) => sheet.update(now),
    tick: () => filter.tick(),
  };
}
