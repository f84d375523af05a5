import type { Camera } from 'three';
import { clamp } from '#base/numbers';
import type { WindReading } from '#session/types';
import { type SunPosition, sunPosition } from '#world/scene/sun';
import { writeAddress } from './address';
import { shiftForMast } from './boats/mastshift';
import { writeNameSpeeds } from './boats/namespeeds';
import { writeLinks } from './chrome/foot';
import { sayNoPosition } from './chrome/noposition';
import type { ReplayPage } from './page';

/** One frame's own values, shared by its steps. */
interface Frame {
  /** Wall ms. */
  now: number;
  /** Wall seconds since the last frame, as far as they count. */
  dt: number;
  /** The picture's size, CSS px. */
  width: number;
  height: number;
  wind: WindReading | null;
  /** The seat's camera, or the map's. */
  camera: Camera;
  isMap: boolean;
}

type Step = (page: ReplayPage, frame: Frame) => void;

/** Everything that a frame does, in this order: later steps read what earlier ones wrote. */
const STEPS: readonly Step[] = [
  shiftForMast,
  slidePicture,
  followLive,
  advanceClock,
  readTracks,
  light,
  blow,
  poseBoats,
  drawTails,
  placeCamera,
  showVideos,
  turnCompass,
  drawLayers,
  makeSound,
  showInstruments,
  drawTimeline,
  sayNoPosition,
  listBoats,
  writeNameSpeeds,
  render,
  everySecond,
];

/** After a pause, as when the page was hidden, no more than this much time passes at once, seconds. */
const LONGEST_STEP = 0.25;
const SECOND = 1000;
const CPU_WEIGHT = 0.05;
const RIDE_SEATS = ['helm', 'bow', 'mast'];

const scratchSun: SunPosition = { azimuthDeg: 0, elevationDeg: 0, declinationDeg: 0 };
const scratchFrame = { isMap: false, wind: null } as Frame;

export function drawFrame(page: ReplayPage, now: number, elapsed: number): void {
  const began = performance.now();
  const frame = scratchFrame;
  const canvas = page.view.renderer.domElement;
  frame.now = now;
  frame.dt = clamp(elapsed / 1000, 0, LONGEST_STEP);
  frame.width = canvas.clientWidth || innerWidth;
  frame.height = canvas.clientHeight || innerHeight;
  frame.isMap = page.mode === '2d';
  frame.camera = (frame.isMap && page.map2d?.camera) || page.view.camera;
  for (const step of STEPS) step(page, frame);
  page.stats.cpu += CPU_WEIGHT * (performance.now() - began - page.stats.cpu);
  page.stats.frames++;
}

function slidePicture(page: ReplayPage, { now, dt }: Frame): void {
  const { shift, view } = page;
  if (shift.slide(dt)) {
    view.setShift(shift.x, shift.y);
    // The map keeps clear of the pane by itself, and the mast is no matter of its own.
    const pane = shift.shareOf('pane');
    page.map2d?.shift(shift.x - pane.x, shift.y - pane.y - shift.shareOf('mast').y);
    page.activeAt = now;
  }
  view.resize();
}

function followLive(page: ReplayPage, { dt }: Frame): void {
  page.live.frame(dt);
}

function advanceClock(page: ReplayPage, { dt }: Frame): void {
  page.timeline.tick(dt);
}

function readTracks({ tracks, clock }: ReplayPage): void {
  tracks.ensure(clock.t);
}

function light({ view, clock, center }: ReplayPage): void {
  const { azimuthDeg, elevationDeg } = sunPosition(clock.t, center[0], center[1], scratchSun);
  view.setSun(azimuthDeg, elevationDeg);
}

function blow({ view, weather, clock, projector }: ReplayPage, frame: Frame): void {
  const { x, z } = view.camera.position;
  frame.wind = weather.windAt(clock.t);
  const wave = weather.waveAt(clock.t, x, z, projector);
  view.setWind(frame.wind?.twd ?? null, frame.wind?.mps ?? null, wave?.hs_m ?? null);
}

function poseBoats({ fleet, clock }: ReplayPage, { now, dt, wind, isMap }: Frame): void {
  fleet.splash?.show(!isMap);
  fleet.update(clock.t, dt, wind, now / 1000);
}

function drawTails({ tails, clock }: ReplayPage, { wind }: Frame): void {
  tails.setWind(wind?.twd ?? null);
  tails.update(clock.t);
}

function placeCamera(page: ReplayPage, { dt, isMap }: Frame): void {
  if (isMap) {
    page.map2d?.update(dt);
    return;
  }
  page.cameras.update(dt);
  page.photos?.update(page.clock.t, page.view.camera);
}

function showVideos({ videos, clock }: ReplayPage, { now, camera, width, height, isMap }: Frame): void {
  videos?.update(clock.t, camera, width, height, isMap);
  videos?.tickPanel(now);
}

function turnCompass({ compass, cameras }: ReplayPage, { isMap }: Frame): void {
  compass?.setBearing(isMap ? 0 : cameras.bearing());
}

function drawLayers({ layers, map2d, clock }: ReplayPage, frame: Frame): void {
  const { dt, wind, camera, width, height, isMap } = frame;
  layers?.tick(clock.t, dt, wind);
  layers?.update3d(camera, width, height, isMap ? map2d?.metresPerPixel : undefined);
}

function makeSound({ sound, clock }: ReplayPage, { now, wind }: Frame): void {
  sound?.update(clock.t, wind, now);
}

function showInstruments({ instruments, fleet, cameras, my }: ReplayPage, { now, wind }: Frame): void {
  instruments?.update(fleet.get(cameras.boatId ?? my.id) ?? fleet.get(my.id), wind, now);
}

function drawTimeline({ timeline }: ReplayPage): void {
  timeline.render();
}

function listBoats({ boatList, clock }: ReplayPage, { now }: Frame): void {
  boatList?.tick(now, clock.t);
}

function render(page: ReplayPage, { now, camera, width, height, isMap }: Frame): void {
  const { view, fleet, cameras, clock } = page;
  if (isMap) {
    page.extras?.update(clock.t, camera, 1, 1, true);
    view.render(now / 1000, camera);
    page.map2d?.draw(clock.t);
    return;
  }
  view.render(now / 1000);
  // The boat that carries the camera needs no name over it.
  const ridden = RIDE_SEATS.includes(cameras.seat) ? cameras.boatId : null;
  fleet.updateLabels(camera, width, height, ridden);
  page.extras?.update(clock.t, camera, width, height, false);
}

function everySecond(page: ReplayPage, { now }: Frame): void {
  if (now - page.addressAt <= SECOND) return;
  page.addressAt = now;
  page.histogram?.renderSegments();
  page.settings?.tickCut();
  page.boatList?.refilter(page.clock.t);
  writeAddress(page);
  writeLinks(page);
}
