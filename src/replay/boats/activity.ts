import { awaitActivity, loadActivity } from '#session/activity';
import type { Activity } from '#session/types';
import type { Component } from '../component';
import type { ReplayPage } from '../page';

/** What each boat was doing when: read in the background, and again while the session is on the water. */
export function makeActivity(page: ReplayPage): Component {
  const take = (activity: Activity | null) => {
    if (!activity) return;
    page.activity = activity;
    page.tracks.setActivity(activity);
    page.components.tell('activityCame');
  };
  const readAgain = () => void loadActivity(page.api, true).then(take);
  void awaitActivity(page.api).then(take);
  return { minutePassed: readAgain, cutsChanged: readAgain };
}
