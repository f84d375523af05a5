/** Crew jolts: a crew's fast crossings, with the heel that the phones measured at 20 Hz. */
export { type CalibrationInfo, calibrateBoat, resolveBoom } from './jolts/calibrate';
export { awaitJolts, loadJolts, parseJolts } from './jolts/file';
export { LiveJolts } from './jolts/live';
export { boomSideAt, boomWant, type Helm, heelAt, helmAt, joltHeel, jumpAt } from './jolts/pose';
