/** Crew jolts: a crew's fast crossings, with the heel that the phones measured at 20 Hz. */
export * from './joltcalibrate';
export {
  CROSS_MAX_MS,
  CROSS_MIN_MS,
  joltsUrl,
  loadJolts,
  parseJolts,
  TURN_MIN,
} from './joltfile';
export * from './joltlive';
export * from './joltpose';
