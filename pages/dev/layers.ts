import { OrthographicCamera } from 'three';
import { Layers } from '#views/layers';
import type { CourseExtras, CourseMark } from '#views/types';
import type { Subject } from './subjects';

const ALL = 'grid,lay,zone,line,wind,gap';
const RADIANS = Math.PI / 180;
const MAP_HEIGHT = 1000;

declare global {
  interface Window {
    layers?: Layers;
  }
}

/** layers=all, or a list of ids: tactical graphics over a windward-leeward course of 300 m around the fleet;
 *  mpp=0.5 looks straight down on it as the map does, with so many metres a px. */
export const layers: Subject = (ids, { view, keys, wind }) => {
  const mpp = Number(keys.get('mpp') ?? 0);
  const extras = makeCourse(wind.twd);
  const t = Number(keys.get('t') ?? 5) * 1000;
  let map: OrthographicCamera | null = null;
  return (_timeS, dt) => {
    const { fleet } = window;
    if (!fleet) return;
    if (!window.layers) {
      window.layers = new Layers({ view, fleet, extras, lite: keys.get('lite') === '1' });
      window.layers.setStored(ids === 'all' ? ALL : ids);
      if (mpp) map = lookDown();
    }
    const { myId } = fleet;
    window.layers.tick({ t, dt: keys.has('t') ? 0 : dt, playing: true, wind, myId, camera: view.camera });
    window.layers.update3d(map ?? view.camera, innerWidth, innerHeight, mpp);
  };

  /** The page draws through the seat's camera, so the map's takes its place. */
  function lookDown(): OrthographicCamera {
    const camera = new OrthographicCamera(0, 0, 0, 0, 1, 2 * MAP_HEIGHT);
    const { render } = view;
    view.setMapMode(true);
    camera.position.set(view.camera.position.x, MAP_HEIGHT, view.camera.position.z);
    camera.rotation.x = -Math.PI / 2;
    view.render = (timeS) => {
      camera.right = (innerWidth / 2) * mpp;
      camera.left = -camera.right;
      camera.top = (innerHeight / 2) * mpp;
      camera.bottom = -camera.top;
      camera.updateProjectionMatrix();
      render(timeS, camera);
    };
    return camera;
  }
};

interface Place extends CourseMark {
  x: number;
  z: number;
}

/** Two marks and a start line below the lower one. */
function makeCourse(twd: number): CourseExtras {
  const at = (upwind: number, right: number): Place => {
    const [sin, cos] = [Math.sin(twd * RADIANS), Math.cos(twd * RADIANS)];
    return { x: upwind * sin + right * cos, z: right * sin - upwind * cos };
  };
  return {
    hasCourse: true,
    course: {
      marks: [at(200, 0), at(-100, 0)],
      lines: [{ kind: 'start', a: at(-60, -40), b: at(-60, 40) }],
    },
    at(place, _t, result = [0, 0]) {
      result[0] = (place as Place).x;
      result[1] = (place as Place).z;
      return result;
    },
    countdown: false,
  };
}
