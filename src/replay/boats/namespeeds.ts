/*
 * Writes each sailing boat's speed and heel behind its name in the fleet's labels, at most once
 * per 250 ms of the `now` given to `show`. Buoys and stations are skipped and keep whatever suffix
 * they have.
 */
import { isStation } from '#session/roster/boattypes';
import type { TrackSample } from '#session/types';
import type { Component } from '../component';
import type { ReplayPage } from '../page';
import { labelText, reading } from './speedtext';

const EVERY_MS = 250;
const NO_SAMPLES: readonly TrackSample[] = [];
/**
 * Refilled for every boat so that no array is made per boat. Both slots must be overwritten each
 * time, or a boat without a track would be read from the track of the one before.
 */
const scratchTracks: (readonly TrackSample[])[] = [NO_SAMPLES, NO_SAMPLES];

/** The speed and heel behind every boat's name. */
export function makeNameSpeeds(page: ReplayPage): Component {
  // Minus infinity lets the first `show` write at once.
  let writtenAt = Number.NEGATIVE_INFINITY;
  return {
    show({ now }) {
      if (now - writtenAt < EVERY_MS) return;
      writtenAt = now;
      writeNameSpeeds(page);
    },
  };
}

function writeNameSpeeds({ fleet, tracks, clock, units }: ReplayPage): void {
  for (const boat of fleet.boats.values()) {
    const { info } = boat;
    if (info.role === 'buoy' || isStation(info)) continue;
    scratchTracks[0] = tracks.fine.get(info.id) ?? NO_SAMPLES;
    scratchTracks[1] = tracks.coarse.get(info.id) ?? NO_SAMPLES;
    const last = reading(boat.s, scratchTracks, clock.t);
    fleet.setSuffix(boat, labelText(last, units), last?.stale);
  }
}
