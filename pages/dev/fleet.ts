import { angDiff, wrap360 } from '#base/geo';
import { PALETTE } from '#session/roster';
import type { ModelKey, Pose, RosterEntry } from '#session/types';
import { Fleet, type FleetBoat, type TrackSource } from '#world/fleet/boats';
import type { View } from '#world/scene/scene';
import type { Subject } from './subjects';

/** Metres between neighbours at the start, and how the crowd thins out. */
const SPACING = 9;
const BOATS_ABREAST = 10;
const LEG_S = 25;
const TACK_S = 4;
const SPEED = 2.1;
const KEY_BOATS: ModelKey[] = ['optimist', 'ilca', 'keelboat', 'motorboat', 'buoy'];

declare global {
  interface Window {
    fleet?: Fleet;
    /** Times frames apart from the drawing itself; see bench/world.bench.ts. */
    measureFleet?: (frames: number) => FleetFigures;
  }
}

export interface FleetFigures {
  /** Median ms of a frame's script: posing, labels and filling the batches, and the drawing call after it. */
  script: number;
  drawing: number;
  calls: number;
  triangles: number;
}

/** fleet=60: a crowd at the origin, sailing to the wind and back on both tacks; course=180 (degrees from the wind)
 *  sends it elsewhere, chase=8,30 puts the camera 8 m behind the first boat, 30 degrees to its side; classes=1 mixes all classes, labels=0 hides the names, and boatlod picks the detail. */
export const fleet: Subject = async (count, { view, keys, wind }) => {
  const classes = keys.has('classes') ? KEY_BOATS : KEY_BOATS.slice(0, 1);
  const roster = Array.from({ length: Number(count) }, (_, i) =>
    rosterEntry(i, classes[i % classes.length]!),
  );
  const boats = new Fleet(
    view,
    roster,
    crowd(roster, wind, Number(keys.get('course') ?? 45)),
    labelContainer(),
  );
  await boats.load();
  boats.myId = roster[0]!.id;
  boats.setLabels(keys.get('labels') !== '0');
  window.fleet = boats;
  window.measureFleet = (frames) => measure(boats, view, wind, frames);
  const chase = keys.get('chase')?.split(',').map(Number);
  let t = Number(keys.get('t') ?? 5) * 1000;
  return (timeS, dt) => {
    t += dt * 1000;
    boats.update(keys.has('t') ? Number(keys.get('t')) * 1000 : t, Math.min(dt, 0.25), wind, timeS);
    if (chase) follow(boats.get(boats.myId!)!, view, chase);
    view.camera.updateMatrixWorld();
    boats.updateLabels(view.camera, innerWidth, innerHeight, null);
  };
};

function follow({ root, hdg }: FleetBoat, { camera }: View, [distance = 8, aside = 0]: number[]): void {
  const behind = (((hdg ?? 0) + 180 + aside) * Math.PI) / 180;
  camera.position.copy(root.position);
  camera.position.x += distance * Math.sin(behind);
  camera.position.y = 1 + distance / 5;
  camera.position.z -= distance * Math.cos(behind);
  camera.lookAt(root.position.x, 1, root.position.z);
}

/** Everybody zigzags around a place of their own. */
function crowd(roster: RosterEntry[], wind: { twd: number; mps: number }, offWind: number): TrackSource {
  const numbers = new Map(roster.map(({ id }, i) => [id, i]));
  return {
    sample(id, t): Pose {
      const i = numbers.get(id)!;
      const seconds = t / 1000 + i * 7.3;
      const legTime = seconds % (2 * LEG_S);
      const side = legTime < LEG_S ? 1 : -1;
      const sinceTack = legTime % LEG_S;
      const hdg = wrap360(wind.twd + offWind * side * Math.min(1, (2 * sinceTack) / TACK_S - 1));
      const across =
        SPEED * (side === 1 ? legTime : 2 * LEG_S - legTime) * Math.sin((offWind * Math.PI) / 180);
      const spread = SPACING * (1 + 0.3 * Math.sin(i * 12.9));
      const toWind = (wind.twd * Math.PI) / 180;
      const east = spread * ((i % BOATS_ABREAST) - BOATS_ABREAST / 2) + across * Math.cos(toWind);
      const south = spread * Math.floor(i / BOATS_ABREAST) + across * Math.sin(toWind);
      const awa = angDiff(hdg, wind.twd);
      return {
        x: east,
        z: south,
        hdg,
        cog: hdg,
        sog: SPEED,
        heel: -Math.sign(awa) * Math.min(22, 2 * wind.mps) * Math.sin((Math.abs(awa) * Math.PI) / 180),
        pitch: 1.5,
        att: true,
      };
    },
  };
}

function rosterEntry(i: number, model: ModelKey): RosterEntry {
  const number = String(700 + i * 13);
  return {
    id: `boat-${i}`,
    name: `LTU ${number}`,
    sail: `LTU ${number}`,
    fun: null,
    model,
    role: model === 'motorboat' ? 'coach' : model === 'buoy' ? 'buoy' : 'sailor',
    color: PALETTE[i % PALETTE.length]!,
    crew: { display_name: null, boat_name: null, sail_number: null, source: null },
    photos: 0,
    boatType: model,
    phone: null,
    cut: { own: null, eff: null, auto: false, why: '' },
    start: null,
    cls: model,
  };
}

export function labelContainer(): HTMLElement {
  const style = document.createElement('style');
  style.textContent = `
    #labels { position: fixed; inset: 0; overflow: hidden; pointer-events: none; }
    .lbl { position: absolute; left: 0; top: 0; white-space: nowrap; font: 600 12px/18px system-ui, sans-serif;
      color: #fff; background: #0b1d2acc; border: 1px solid #fff4; border-radius: 9px; padding: 0 7px; }
    .lbl i { display: inline-block; width: 8px; height: 8px; border-radius: 50%; margin-right: 5px; }
    .lbl .gp { margin-left: 6px; opacity: 0.85; }
    .lbl.me { background: #6b3f10e0; border-color: #ffb347; }`;
  const labels = document.createElement('div');
  labels.id = 'labels';
  document.body.append(style, labels);
  return labels;
}

function measure(boats: Fleet, view: View, wind: { twd: number; mps: number }, frames: number): FleetFigures {
  view.renderer.setAnimationLoop(null);
  skipDrawing(view.renderer.getContext());
  // The detail is that of a machine that keeps up.
  boats.tier = boats.tierTop;
  boats.fpsLow = 0;
  // Brought up to date below, once a frame, so that its time counts.
  view.scene.matrixWorldAutoUpdate = false;
  const script: number[] = [];
  const drawing: number[] = [];
  for (let frame = 0; frame < frames; frame++) {
    const timeS = frame / 60;
    const began = performance.now();
    boats.update(5000 + frame * 16.7, 1 / 60, wind, timeS);
    boats.updateLabels(view.camera, innerWidth, innerHeight, null);
    view.scene.updateMatrixWorld();
    const posed = performance.now();
    view.render(timeS);
    script.push(posed - began);
    drawing.push(performance.now() - posed);
  }
  const { calls, triangles } = view.renderer.info.render;
  return { script: median(script), drawing: median(drawing), calls, triangles };
}

/** Lets the graphics card rest: in software, its work would take nearly all the time. */
function skipDrawing(gl: WebGLRenderingContext | WebGL2RenderingContext): void {
  for (const owner of [gl, gl.getExtension('WEBGL_multi_draw')] as object[] as Record<string, unknown>[]) {
    for (const name in owner) if (/^(multiD|d)raw(Arrays|Elements)/.test(name)) owner[name] = () => {};
  }
}

function median(values: number[]): number {
  return values.sort((a, b) => a - b)[values.length >> 1]!;
}
