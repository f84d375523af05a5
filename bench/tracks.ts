/*
 * Builds an artificial fleet and puts it through the track store in Node, without a page. The
 * coarse window is taken in repeatedly for the time, then one store is filled with coarse and fine
 * points for the memory. That same store then answers the pose questions, first at moments that
 * follow each other and then at scattered ones. The points come from formulas, so each run has the
 * same input.
 */
import { setFlagsFromString } from 'node:v8';
import { runInNewContext } from 'node:vm';
import { makeProjector } from '#base/geo';
import { median } from '#base/numbers';
import { Tracks } from '#session/tracks';
import type { TrackWindow, WindowPoint } from '#session/types';
import { count, type Figure, ms } from './table';

const BOATS = 60;
const HOURS = 3;
const START = Date.UTC(2025, 6, 5, 9);
const END = START + HOURS * 3_600_000;
/** A fleet playing at 20× and 60 frames a second. */
const FRAME_MS = (20 * 1000) / 60;
const OVERVIEW_STEP_S = 5;

/** How fast the track store answers, takes in a session, and what it keeps. */
export async function tracks(): Promise<Figure[]> {
  // One point in 5 s makes 2160 a boat, and one a second makes 10,800.
  const overview = fleetWindow(OVERVIEW_STEP_S);
  const detail = fleetWindow(1);

  const takeIn = median(
    Array.from({ length: 7 }, () => {
      // Each round gets an empty store, made before the clock starts. The median keeps one
      // disturbed round from setting the figure.
      const store = emptyStore();
      const began = performance.now();
      store.ingest(overview, store.coarse);
      return performance.now() - began;
    }),
  );

  // Read after both windows are built, so that making them isn't booked as the store's memory.
  const before = heapBytes();
  const store = emptyStore();
  store.ingest(overview, store.coarse);
  // Fine points go in by ten-minute chunks, 18 for three hours, each marked as loaded.
  for (let chunk = START; chunk < END; chunk += 600_000) {
    store.ingest(detail, store.fine, chunk, chunk + 600_000);
    store.chunks.set(chunk, 'ok');
  }
  const held = heapBytes() - before;

  return [
    {
      what: 'tracks: poses a second, playing',
      value: count(posesPerSecond(store, playing)),
      aim: 'over 1,000,000',
    },
    {
      what: 'tracks: poses a second, anywhere',
      value: count(posesPerSecond(store, scrubbing)),
      aim: 'over 1,000,000',
    },
    { what: `tracks: taking in ${BOATS} boats of ${HOURS} hours`, value: ms(takeIn), aim: 'under 100 ms' },
    { what: 'tracks: memory for an hour of a boat', value: `${count(held / BOATS / HOURS / 1024)} KB` },
  ];
}

function emptyStore(): Tracks {
  const roster = Array.from({ length: BOATS }, (_, boat) => ({ id: `boat-${boat}` }));
  return new Tracks(null, makeProjector(55.4, 21.1), { start: START, end: END }, roster);
}

function fleetWindow(stepS: number): TrackWindow {
  const boats: Record<string, WindowPoint[]> = {};
  for (let boat = 0; boat < BOATS; boat++) {
    boats[`boat-${boat}`] = Array.from({ length: (HOURS * 3600) / stepS }, (_, i) =>
      trackPoint(boat, i * stepS),
    );
  }
  return { boats, step_s: stepS, mount_corrected: Object.keys(boats) };
}

function trackPoint(boat: number, second: number): WindowPoint {
  // One radian in 90 s, so a boat goes round in about 565 s; the boat's number sets it off a
  // radian from the one before.
  const angle = second / 90 + boat;
  const course = (((angle * 180) / Math.PI) % 360) + 0.25;
  return [
    START + second * 1000,
    21.1 + boat / 5000 + 0.004 * Math.sin(angle),
    55.4 + 0.003 * Math.cos(angle),
    2.5 + Math.sin(second / 7),
    course,
    12 * Math.sin(second / 5),
    2 * Math.cos(second / 3),
    null,
    course,
  ];
}

function playing(frame: number): number {
  // The remainder keeps any frame inside the session. 30,000 frames cover 10,000 s of its 10,800,
  // so this doesn't wrap here.
  return START + ((frame * FRAME_MS) % (END - START));
}

function scrubbing(frame: number): number {
  // Leaps of over two hours, wrapped into the session: frame 1 lands at 7,919,017.5 ms and frame 2
  // at 5,038,035 ms, so neighbouring frames ask for distant moments.
  return START + ((frame * 7_919_017.5) % (END - START));
}

function posesPerSecond(store: Tracks, moment: (frame: number) => number): number {
  const ids = [...store.ids];
  const frames = 30_000;
  let drawn = 0;
  const run = () => {
    const began = performance.now();
    for (let frame = 0; frame < frames; frame++) {
      const t = moment(frame);
      for (const id of ids) if (store.sample(id, t)) drawn++;
    }
    // 1,800,000 poses in 900 ms make 2,000,000 a second.
    return (frames * ids.length * 1000) / (performance.now() - began);
  };
  const rate = median([run(), run(), run()]);
  // Three runs of 30,000 frames and 60 boats must find 5,400,000 poses. A store that answers
  // nothing would otherwise look fast.
  if (drawn !== 3 * frames * ids.length) throw new Error('Some moments had no pose.');
  return rate;
}

function heapBytes(): number {
  setFlagsFromString('--expose-gc');
  // The flag only reaches contexts made after it is set, so `gc` is fetched from a new one.
  // Collecting first leaves just what is still held.
  runInNewContext('gc')();
  return process.memoryUsage().heapUsed;
}
