import { clamp } from '#base/numbers';
import { type SunPosition, sunPosition } from '#world/scene/sun';
import { writeAddress } from './address';
import type { Frame, FrameSteps } from './component';
import type { ReplayPage } from './page';

type Step = (page: ReplayPage, frame: Frame) => void;

/** Everything that a frame does, in this order: later steps read what earlier ones wrote. A name stands for what
 *  every component does at that moment, in the order of their table. */
const STEPS: readonly (Step | keyof FrameSteps)[] = [
  slidePicture,
  followLive,
  advanceClock,
  'keepTime',
  readTracks,
  light,
  blow,
  poseBoats,
  drawTails,
  placeCamera,
  'draw',
  'show',
  drawTimeline,
  render,
  'over',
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
  frame.now = now;
  frame.dt = clamp(elapsed / 1000, 0, LONGEST_STEP);
  frame.isMap = page.mode === '2d';
  frame.camera = frame.isMap ? page.map2d.camera : page.view.camera;
  for (const step of STEPS) {
    if (typeof step === 'string') page.components.run(step, frame);
    else take(step, page, frame);
  }
  page.stats.cpu += CPU_WEIGHT * (performance.now() - began - page.stats.cpu);
  page.stats.frames++;
}

/** Whatever goes wrong in one step, the others draw their part. */
function take(step: Step, page: ReplayPage, frame: Frame): void {
  try {
    step(page, frame);
  } catch (error) {
    page.components.report(step, error);
  }
}

function slidePicture({ shift, room, cameras, view, wake }: ReplayPage, frame: Frame): void {
  shift.aim(room.rect, room.picture, cameras.seat === 'mast');
  if (shift.slide(frame.dt)) {
    view.setShift(shift.x, shift.y);
    wake();
  }
  view.resize();
  frame.width = view.size.width;
  frame.height = view.size.height;
}

function followLive({ live }: ReplayPage, { dt }: Frame): void {
  live.frame(dt);
}

function advanceClock({ timeline }: ReplayPage, { dt }: Frame): void {
  timeline.tick(dt);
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

function placeCamera({ map2d, cameras }: ReplayPage, { dt, isMap, camera }: Frame): void {
  if (isMap) map2d.update(dt);
  else cameras.update(dt);
  // Whoever projects something in this frame sees it through this frame's camera.
  camera.updateMatrixWorld();
}

function drawTimeline({ timeline }: ReplayPage): void {
  timeline.render();
}

function render({ view, fleet, cameras, map2d, clock }: ReplayPage, frame: Frame): void {
  const { now, camera, width, height, isMap } = frame;
  view.render(now / 1000, camera);
  if (isMap) {
    map2d.draw(clock.t);
    return;
  }
  // The boat that carries the camera needs no name over it.
  const ridden = RIDE_SEATS.includes(cameras.seat) ? cameras.boatId : null;
  fleet.updateLabels(camera, width, height, ridden);
}

function everySecond(page: ReplayPage, frame: Frame): void {
  if (frame.now - page.addressAt <= SECOND) return;
  page.addressAt = frame.now;
  writeAddress(page);
  page.components.run('tick', frame);
}
