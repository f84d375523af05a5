import { followClock, followTarget } from '#session/live/rules';
import type { Fleet, FleetBoat } from '#world/fleet/boats';
import { type SunPosition, sunPosition } from '#world/scene/sun';
import type { RaceBoard } from '../board';
import { isCompetitor, shownIds } from '../objects';
import { dist } from '../race/flat';
import type { ScenePoint } from '../types';
import { frameShot, type RigScene } from './camera/rigs';
import type { Cast } from './cast';
import { layOutCourse } from './course';
import { finisherNow } from './finishers';
import { directorState } from './moment';

interface CastFrame {
  /** The page's clock, ms. */
  now: number;
  /** Seconds since the last frame. */
  dt: number;
  /** The picture, CSS px. */
  width: number;
  height: number;
  board: RaceBoard | null | undefined;
  /** It is time to look at the race again: costlier, and too slow to be seen moving. */
  looks: boolean;
}

type Step = (cast: Cast, frame: CastFrame) => void;

/** Everything that a frame does, in this order: later steps read what earlier ones wrote. */
const STEPS: readonly Step[] = [
  advanceClock,
  light,
  blow,
  chooseBoats,
  poseBoats,
  drawTails,
  layOut,
  direct,
  goAboard,
  slidePicture,
  moveCamera,
  sizeBoats,
  render,
];

const LOOK_EVERY_MS = 250;
/** After a pause no more time passes at once, seconds. */
const LONGEST_STEP = 0.25;
/** When the clock moves further in a frame, somebody moved it; ms. */
const JUMP_MS = 5000;
/** The picture of a session on the water lags this much more than its data does, ms. */
const LIVE_SPARE_MS = 500;
/** When the next boat to finish is further off, the picture cuts to it: gliding would show nothing but water, metres. */
const NEXT_FINISHER_M = 20;
/** For a wind of which only the direction is known, m/s. */
const USUAL_WIND = 4;

const scratchFrame = {} as CastFrame;
const scratchScene = {} as RigScene;
const scratchSun: SunPosition = { azimuthDeg: 0, elevationDeg: 0, declinationDeg: 0 };

/** `now` and `elapsed` are ms of the page's clock. */
export function drawFrame(cast: Cast, now: number, elapsed: number): void {
  const { canvas, tvs } = cast;
  const frame = scratchFrame;
  frame.now = now;
  frame.dt = Math.min(LONGEST_STEP, elapsed / 1000);
  frame.width = canvas.clientWidth || innerWidth;
  frame.height = canvas.clientHeight || innerHeight;
  frame.board = tvs.board();
  frame.looks = now - cast.lookedAt > LOOK_EVERY_MS;
  if (frame.looks) cast.lookedAt = now;
  for (const step of STEPS) step(cast, frame);
}

function advanceClock(cast: Cast, { dt }: CastFrame): void {
  const { tvs, tracks, meta, live, t: before } = cast;
  if (live && !tvs.replay()) {
    const target = followTarget(tvs.now(), live.lag, tracks.edge, LIVE_SPARE_MS);
    cast.t = Math.max(meta.start, followClock(before, dt * 1000, target, tracks.edge));
  } else {
    cast.t = tvs.now();
  }
  if (Math.abs(cast.t - before) > JUMP_MS) cast.camera.cut();
  tracks.ensure(cast.t);
}

function light({ view, t, center }: Cast): void {
  const { azimuthDeg, elevationDeg } = sunPosition(t, center[0], center[1], scratchSun);
  view.setSun(azimuthDeg, elevationDeg);
}

/** The board's direction goes before the stations', for sails and waves as for the ladder. */
function blow(cast: Cast, { board }: CastFrame): void {
  const { view, weather, t, projector, wind } = cast;
  const { x, z } = view.camera.position;
  const station = weather.windAt(t);
  const wave = weather.waveAt(t, x, z, projector);
  const twd = board?.twd ?? board?.wind?.twd ?? station?.twd ?? null;
  const mps = station?.mps ?? board?.wind?.mps ?? USUAL_WIND;
  view.setWind(twd, mps, wave?.hs_m ?? null);
  // The fleet tells a new reading by its difference from the record before.
  if (wind.twd !== twd || wind.mps !== mps) cast.wind = { twd, mps };
}

function chooseBoats({ fleet, tracks, projector, t }: Cast, { board, looks }: CastFrame): void {
  if (!looks || !board) return;
  const markPts: ScenePoint[] = [];
  for (const { lat, lon } of board.course?.marks ?? []) {
    if (lat != null && lon != null) markPts.push(projector.toXZ(lat, lon));
  }
  const shown = shownIds({
    roster: fleet.roster,
    boatIds: board.boats?.map(({ boat_id }) => boat_id),
    otherIds: board.others?.map(({ boat_id }) => boat_id),
    markPts,
    posOf(id) {
      const pose = tracks.sample(id, t);
      return pose && [pose.x, pose.z];
    },
  });
  fleet.hidden = new Set([...fleet.boats.keys()].filter((id) => !shown.has(id)));
}

function poseBoats({ fleet, t, wind }: Cast, { now, dt }: CastFrame): void {
  fleet.update(t, dt, wind, now / 1000);
}

/** Only competitors leave a track. */
function drawTails({ tails, t, wind }: Cast): void {
  tails.setWind(wind.twd);
  tails.update(t);
  for (const { b, mesh } of tails.per.values()) if (!isCompetitor(b.info.role)) mesh.visible = false;
}

function layOut(cast: Cast, { board, looks }: CastFrame): void {
  if (!looks) return;
  const { fleet, tvs, t, wind, projector, layout, course } = cast;
  const boats = new Map<string, ScenePoint>();
  for (const { info, root } of competitors(fleet)) boats.set(info.id, [root.position.x, root.position.z]);
  cast.layout = layOutCourse(
    {
      ...{ board, t, boats },
      twd: wind.twd,
      training: tvs.training(),
      toXZ: projector.toXZ,
      boatClass: fleet.roster[0]?.model,
    },
    layout.step,
  );
  course.set(cast.layout.picture);
  const finisher = finisherNow(
    { board, line: cast.layout.picture.finish, t, boats, speedOf: (id) => fleet.get(id)?.s?.sog },
    cast.finisher,
  );
  const from = boats.get(cast.finisher ?? '');
  const to = boats.get(finisher ?? '');
  cast.finisher = finisher;
  const finished = board?.boats?.filter(({ status }) => status === 'finished') ?? [];
  cast.home = new Set(finished.map(({ boat_id }) => boat_id));
  if (cast.shot?.kind !== 'FINISH' || !from || !to || dist(from, to) < NEXT_FINISHER_M) return;
  cast.sight.restart();
  cut(cast);
}

function direct(cast: Cast, { board, looks }: CastFrame): void {
  if (!looks) return;
  const { fleet, tvs, t, layout, jolts, headings } = cast;
  const decision = cast.director.update(
    directorState({
      ...{ board, t, jolts, headings },
      pace: tvs.pace?.(),
      training: tvs.training(),
      boats: competitors(fleet),
      next: layout.next,
      posOf(id) {
        const boat = fleet.get(id);
        return boat?.visible ? { x: boat.root.position.x, y: -boat.root.position.z } : null;
      },
    }),
  );
  if (!decision.changed) return;
  cast.shot = decision.shot;
  // Kept while the shot lasts: once the leader is round this mark it has another one, but the others still come to this.
  cast.mark = layout.next?.pos ?? null;
  cast.from = layout.from;
  cast.isNewShot = true;
  if (decision.transition === 'cut') cut(cast);
}

function cut({ camera, fade }: Cast): void {
  if (camera.isPlaced) fade.start();
  camera.cut();
}

/** On a boat that is there, the seat carries the camera. */
function goAboard(cast: Cast): void {
  const { shot, fleet, cams, riding } = cast;
  const id = shot?.kind === 'ONBOARD' ? shot.ids[0]! : null;
  cast.riding = id !== null && fleet.get(id)?.visible ? id : null;
  if (cast.riding === riding) return;
  // A page may have chosen the mast seat through `cams`: that hides the boat's wind vane.
  const vane = riding !== null && fleet.get(riding)?.vane;
  if (vane) vane.visible = true;
  cast.camera.cut();
  // From before the mast a dinghy shows nothing of itself but its bow.
  if (cast.riding) cams.set('helm', cast.riding);
}

/** Into the middle of what the overlay leaves free. */
function slidePicture({ tvs, canvas, shift, view, riding }: Cast, { dt, looks }: CastFrame): void {
  if (looks) shift.aim(tvs.clear?.(), canvas);
  shift.slide(dt, riding !== null);
  view.setShift(shift.x, shift.y);
  view.resize();
}

function moveCamera(cast: Cast, { now, dt, width, height }: CastFrame): void {
  const { shot, riding, cams, camera, fade, fleet, layout, wind, view, mark, venue } = cast;
  if (riding) {
    cams.update(dt);
  } else if (shot) {
    const scene = scratchScene;
    scene.boats = fleet.boats;
    scene.middle = layout.middle;
    scene.start = layout.picture.start;
    scene.finish = layout.picture.finish;
    scene.marks = layout.picture.marks;
    scene.mark = mark;
    scene.from = cast.from;
    scene.isWater = venue?.water ? venue.isWater : null;
    scene.finisher = cast.finisher;
    scene.home = cast.home;
    scene.sight = cast.sight;
    scene.twd = wind.twd;
    scene.wallS = now / 1000;
    scene.aspect = width / height;
    if (cast.isNewShot) cast.sight.restart();
    frameShot(scene, shot, camera.want);
    if (cast.isNewShot && camera.isLeap()) cut(cast);
    const subject = fleet.get((shot.kind === 'FINISH' ? cast.finisher : shot.ids[0]) ?? '');
    camera.follow(subject?.info.id, subject?.root.position);
    camera.update(view.camera, dt);
  }
  cast.isNewShot = false;
  // Whoever projects something sees it through this frame's camera.
  view.camera.updateMatrixWorld();
  fade.update(dt);
}

function sizeBoats({ sizes, fleet, shot, view }: Cast, { height, dt }: CastFrame): void {
  sizes.update(fleet.boats, shot?.kind ?? 'WIDE', view.camera, height, dt);
}

function render({ course, view, tvs }: Cast, { now, width, height }: CastFrame): void {
  course.update(view.camera, width, height, tvs.clear?.());
  view.render(now / 1000);
}

function competitors(fleet: Fleet): FleetBoat[] {
  return [...fleet.boats.values()].filter(({ visible, info }) => visible && isCompetitor(info.role));
}
