/*
 * Ties the settings sheet to the page: choices go out through `applyPref`, and the page's notices
 * come back as renders, which have no effect while the sheet is closed.
 */
import type { Component } from '../component';
import type { ReplayPage } from '../page';
import { applyPref } from './applypref';
import { Settings } from './settings';
import { TrackLegend } from './tracklegend';

declare module '../page' {
  interface ReplayPage {
    settings?: Settings;
  }
}

export function makeSettings(page: ReplayPage): Component {
  const legend = new TrackLegend(page);
  const settings = new Settings(page, (key, value) => {
    // Has to come first, as the legend reads the track from the preferences written here.
    applyPref(page, key, value);
    if (key === 'track') legend.show();
  });
  page.settings = settings;
  const render = () => settings.render();
  return {
    relang() {
      settings.relang();
      legend.relang();
    },
    rightsChanged: render,
    cutsChanged: render,
    liveChanged: render,
    tick: () => settings.tick(),
  };
}
