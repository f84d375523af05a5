import { loadActivity } from '#session/activity';
import type { Component } from '../component';
import type { ReplayPage } from '../page';

/** What each boat was doing when: read in the background, and again while the session is on the water. */
export function makeActivity(page: ReplayPage): Component {
  const read = async (fresh: boolean) => {
    const activity = await loadActivity(page.api, fresh);
    if (!activity) return;
    page.activity = activity;
    page.tracks.setActivity(activity);
    page.components.tell('activityCame');
  };
  void read(false);
  return { minutePassed: () => void read(true), cutsChanged: () => void read(true) };
}
