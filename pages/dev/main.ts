/** The 3D world on a bench: shows any subject at any hour and wind, all said in the address.
 *
 *  Light     date=2025-07-01  hour=12 (by the sun, at the place)  lat=54.6  lon=24.9  or sun=azimuth,elevation
 *  Wind      wind=4 (m/s)  twd=225  hs=0.3 (wave height, m)
 *  Camera    cam=east,height,south (m)  and look=bearing,pitch (degrees) or look=x,y,z (a point);  fov=62
 *  Time      t=12.5 holds the water still at that second
 *  Subjects  one key each: see subjects.ts
 *
 *  Drag to look around a point, pinch or scroll to come closer. */
import { Vector3 } from 'three';
import { OrbitControls } from 'three/addons/controls/OrbitControls.js';
import { createScene, type View } from '#world/scene/scene';
import { sunDirection, sunPosition } from '#world/scene/sun';
import { type Bench, SUBJECTS, type Update } from './subjects';

declare global {
  interface Window {
    /** True once every subject is there and drawn. */
    __ready?: boolean;
    /** For a look around from the browser's console. */
    view?: View;
  }
}

const DEFAULTS = { lat: 54.64, lon: 24.93, date: '2025-07-01', hour: 12, twd: 225, mps: 4, fov: 62 };
const DEFAULT_EYE = [0, 2.5, 8];
const DEFAULT_LOOK = [0, -5];
/** How far ahead of the camera the point lies that a drag turns around, metres. */
const ORBIT_AHEAD = 10;
const HOUR_MS = 3_600_000;

const keys = new URLSearchParams(location.search);
const view = createScene(document.getElementById('gl') as HTMLCanvasElement);
const wind = { twd: numberKey('twd') ?? DEFAULTS.twd, mps: numberKey('wind') ?? DEFAULTS.mps };
window.view = view;

setLight();
view.setWind(wind.twd, wind.mps, numberKey('hs'));
aimCamera();
const bench: Bench = { view, keys, wind };
run(await showSubjects(bench));

function run(updates: Update[]): void {
  const heldTime = numberKey('t');
  let lastS = performance.now() / 1000;
  let frames = 0;
  view.renderer.setAnimationLoop(() => {
    const nowS = performance.now() / 1000;
    const timeS = heldTime ?? nowS;
    view.resize();
    for (const update of updates) update(timeS, nowS - lastS);
    view.render(timeS, bench.camera);
    lastS = nowS;
    // The first frame may have been drawn before its textures were there.
    if (++frames < 2) return;
    window.__ready = true;
    if (document.title === 'loading') document.title = 'ready';
  });
}

async function showSubjects(bench: Bench): Promise<Update[]> {
  const updates = await Promise.all(
    Object.entries(SUBJECTS).map(async ([key, subject]) => {
      const value = keys.get(key);
      if (value === null) return undefined;
      try {
        return await subject(value, bench);
      } catch (error) {
        console.error(`${key}=${value}`, error);
        document.title = 'error';
        document.getElementById('note')!.append(`${key}=${value}: ${error}\n`);
        return undefined;
      }
    }),
  );
  return updates.filter((update) => update !== undefined);
}

function setLight(): void {
  const [azimuth, elevation] = numbersKey('sun') ?? [];
  if (azimuth !== undefined && elevation !== undefined) {
    view.setSun(azimuth, elevation);
    return;
  }
  const lat = numberKey('lat') ?? DEFAULTS.lat;
  const lon = numberKey('lon') ?? DEFAULTS.lon;
  const midnight = Date.parse(keys.get('date') ?? DEFAULTS.date);
  const hour = (numberKey('hour') ?? DEFAULTS.hour) - lon / 15;
  const sun = sunPosition(midnight + hour * HOUR_MS, lat, lon);
  view.setSun(sun.azimuthDeg, sun.elevationDeg);
}

function aimCamera(): void {
  const { camera } = view;
  camera.fov = numberKey('fov') ?? DEFAULTS.fov;
  camera.position.fromArray(numbersKey('cam') ?? DEFAULT_EYE);
  const look = numbersKey('look') ?? DEFAULT_LOOK;
  const target = new Vector3();
  if (look.length === 3) {
    target.fromArray(look);
  } else {
    target
      .fromArray(sunDirection(look[0] ?? 0, look[1] ?? 0))
      .multiplyScalar(ORBIT_AHEAD)
      .add(camera.position);
  }
  const controls = new OrbitControls(camera, view.renderer.domElement);
  controls.target.copy(target);
  controls.update();
}

function numberKey(key: string): number | null {
  return numbersKey(key)?.[0] ?? null;
}

function numbersKey(key: string): number[] | null {
  const value = keys.get(key);
  return value ? value.split(',').map(Number) : null;
}
