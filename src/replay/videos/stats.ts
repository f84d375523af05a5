/*
 * Connects the stats panel to the page's clock, tracks, manoeuvres and timeline. The panel asks
 * through functions, so a change of units or of the own boat reaches it at its next call.
 */
import { angDiff } from '#base/geo';
import { type StatsOptions, StatsPanel } from '#video/stats/panel';
import type { BoatReadings } from '#video/stats/readings';
import { momentOf, vmg } from '../boatsheet/card/values';
import { heelOf } from '../boatsheet/facts';
import type { ReplayPage } from '../page';

/**
 * Stands for a boat that the roster lacks; null means unknown, not 0.
 */
const UNKNOWN: BoatReadings = { speed: null, heading: null, heel: null, vmg: null, windAngle: null };

/** A boat's numbers beside the clip: the same as on its card. */
export function makeStats(page: ReplayPage, rest: Pick<StatsOptions, 'page' | 'hide'>): StatsPanel {
  const { api, clock, tracks, manoeuvres, timeline } = page;
  return new StatsPanel({
    ...rest,
    api,
    clock,
    units: () => page.units,
    mine: () => page.my.id,
    hasData: (boat) => tracks.hasData(boat),
    readings: (boat) => readingsOf(page, boat),
    manoeuvres: (boat) => manoeuvres.of(boat),
    jump(t) {
      timeline.seekTo(t);
      page.wake();
    },
  });
}

function readingsOf(page: ReplayPage, boat: string): BoatReadings {
  const info = page.roster.find(({ id }) => id === boat);
  if (!info) return UNKNOWN;
  const { pose, sog, course, wind } = momentOf(page, info);
  // The wind angle carries no side: a course of 350 and a wind from 20 give 30. Without a course
  // or a wind it is null.
  return {
    speed: sog,
    heading: pose?.hdg ?? pose?.cog ?? null,
    heel: pose?.att ? heelOf(page, boat, pose) : null,
    vmg: vmg(sog, course, wind?.twd),
    windAngle: course === null || !wind ? null : Math.abs(angDiff(course, wind.twd)),
  };
}
