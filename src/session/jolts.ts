/** Crew jolts: a crew's fast crossings, with the heel that the phones measured at 20 Hz. */
export { type CalibrationInfo, calibrateBoat, resolveBoom } from './joltcalibrate';
export { loadJolts, parseJolts } from './joltfile';
export { LiveJolts } from './joltlive';
export { boomSideAt, boomWant, type Helm, heelAt, helmAt, joltHeel, jumpAt } from './joltpose';
