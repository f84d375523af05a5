/*
 * Ties the histogram behind the time slider to the page. Boats, activity and cuts are pushed in
 * when the page tells of a change, while the colouring and the choice of fleet or one boat are
 * compared at each draw.
 */
import { byId } from '#base/elements';
import { Histogram } from '#views/bars';
import type { Component } from '../component';
import type { ReplayPage } from '../page';
import { fleetShown } from './fleetshown';

declare module '../page' {
  interface ReplayPage {
    bars?: Histogram;
  }
}

/** The chart behind the time slider, as the page's state has it. */
export function makeBars(page: ReplayPage): Component {
  const { api, roster, timeline, tails, url } = page;
  const bars = new Histogram({
    api,
    meta: timeline,
    roster,
    wrap: byId('track'),
    scrub: byId('scrub'),
    onJump: (t) => timeline.seekTo(t),
  });
  page.bars = bars;
  bars.onBoatBins = (id) => tails.setBoatBins(id, bars.boatBins(id));

  // Made once, because it remembers the role each boat had when first seen.
  const fleet = fleetShown(page);
  // A key starts with "true" or "false", so the first call never matches this and always fills the
  // chart.
  let shown = '';
  let boats = roster.length;
  const showBoats = () => {
    const { visible, isWhole, key } = fleet();
    if (key === shown) return;
    shown = key;
    bars.setSailors(roster);
    bars.setVisible(visible, isWhole);
    // Boats that have just joined must be asked for too when the colouring is 'acc'.
    takeMeaning();
    // Boats that joined may bring hours of sailing with them.
    if (roster.length > boats) void bars.reload();
    boats = roster.length;
  };

  let meaning = '';
  const takeMeaning = () => {
    meaning = tails.meaning;
    bars.setColor(meaning);
    if (meaning !== 'acc') return;
    for (const { id, model } of roster) if (model !== 'buoy') bars.want(id);
  };

  // The id of the boat whose bars are shown alone; empty for the fleet. An address that asks for
  // "boat" therefore takes effect at the first draw.
  let single = '';
  const takeMode = () => {
    single = url.hist === 'boat' ? page.my.id : '';
    bars.setMode(single ? 'boat' : 'fleet', single);
  };

  const showCuts = () => {
    bars.cuts = page.editing?.cuts.notches() ?? [];
  };
  const showActivity = () => bars.renderSegments(page.activity, page.my.id);

  // Has to stay below `meaning` and `takeMeaning`, which it uses at once.
  showBoats();
  showCuts();
  showActivity();
  timeline.histo = bars;
  return {
    draw() {
      if (tails.meaning !== meaning) takeMeaning();
      if ((url.hist === 'boat' ? page.my.id : '') !== single) takeMode();
    },
    boatsChanged: showBoats,
    activityCame: showActivity,
    myBoatChanged() {
      showActivity();
      showCuts();
    },
    rightsChanged: showCuts,
    cutsChanged() {
      bars.resetAll();
      showCuts();
    },
    minutePassed: () => void bars.reload(),
    relang: () => bars.relang(),
  };
}
