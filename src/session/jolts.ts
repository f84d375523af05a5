/** Crew jolts: the moments when a crew jumps to the other side of its boat, as in a tack or gybe, with the heel that
 *  the phones measured meanwhile at 20 Hz. */
export { type CalibrationInfo, calibrateBoat, resolveBoom } from './jolts/calibrate';
export { awaitJolts, loadJolts, parseJolts } from './jolts/file';
export { LiveJolts } from './jolts/live';
export { boomSideAt, boomWant, type Helm, heelAt, helmAt, joltHeel, jumpAt } from './jolts/pose';
