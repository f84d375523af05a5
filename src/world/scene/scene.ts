import {
  type Camera,
  type Color,
  DirectionalLight,
  Fog,
  HemisphereLight,
  NoToneMapping,
  PerspectiveCamera,
  Scene,
  SRGBColorSpace,
  WebGLRenderer,
} from 'three';
import { makeSky } from './sky';
import { lightingFor, sunDirection, type Triple } from './sun';
import { swellHeight } from './swell';
import { makeUniforms, type SceneUniforms } from './uniforms';
import { makeWater } from './water';

/** Fog and the camera's reach, metres. */
const FOG_NEAR = 250;
const FOG_FAR = 9000;
const FAR = 30_000;

/** The 2D map looks from so high that ordinary fog would hide everything. */
const MAP_FOG = { near: 1e7, far: 2e7 };

const CAMERA = { fovDeg: 62, near: 0.1 };
const SKY_RADIUS = 0.9 * FAR;
const WATER_REACH = 0.8 * FAR;

/** The water moves in steps, so that between two steps its vertices stand still in the world. */
const WATER_STEP = 8;

const PIXEL_RATIO_CAP = { phone: 1.75, other: 2 };
const PHONE_SIDE_PX = 600;

const SUN_LIGHT = { distance: 1000, lowestDeg: 8 };
const SKY_LIGHT_GAIN = 1.4;
const GROUND_SHADE = 0.6;

/** Stands in for a wind that is not known. */
const DEFAULT_WIND = { twd: 225, mps: 3 };
const MAX_SWELL = 0.45;
const MAX_CHOP = 1.8;

/** Smaller picture shifts (px) are not worth a view offset. */
const LEAST_SHIFT = 0.5;

const DEG = Math.PI / 180;

/** The page's one 3D scene. Each frame: resize, setSun, setWind, pose things (reading swellAt), render. */
export interface View {
  readonly renderer: WebGLRenderer;
  readonly scene: Scene;
  readonly camera: PerspectiveCamera;
  /** The last sun and wind given. Degrees; the wind's direction says where it comes from. */
  readonly env: { elevationDeg: number; azimuthDeg: number; twd: number | null; mps: number | null };
  readonly uniforms: SceneUniforms;
  readonly sun: DirectionalLight;
  readonly mapMode: boolean;
  /** The picture's, as of the last `resize`, CSS px: the canvas itself would have to lay out the page first. */
  readonly size: Readonly<{ width: number; height: number }>;
  setSun(azimuthDeg: number, elevationDeg: number): void;
  /** Null for what is not known; `hs` is the significant wave height in metres. */
  setWind(twd: number | null, mps: number | null, hs: number | null): void;
  /** Fits the picture to the canvas. */
  resize(): void;
  /** Draws the picture's centre this many CSS px right of and below the canvas's; shows after `resize`. */
  setShift(x: number, y: number): void;
  /** Draws at an animation time in seconds, through another camera if one is given. */
  render(timeS: number, cam?: Camera): void;
  setMapMode(on: boolean): void;
  /** The water's height at a scene point, as of the last `render`. */
  swellAt(x: number, z: number): number;
}

const scratchDirection: Triple = [0, 0, 0];
const scratchLighting = lightingFor(0);

/** Throws when the page can get no GPU context. */
export function createScene(canvas: HTMLCanvasElement): View {
  const renderer = new WebGLRenderer({
    canvas,
    antialias: true,
    stencil: true,
    powerPreference: 'high-performance',
  });
  renderer.toneMapping = NoToneMapping;
  renderer.setPixelRatio(Math.min(globalThis.devicePixelRatio || 1, pixelRatioCap()));

  const uniforms = makeUniforms();
  const camera = new PerspectiveCamera(CAMERA.fovDeg, 1, CAMERA.near, FAR);
  camera.rotation.order = 'YXZ';
  const fog = new Fog(0, FOG_NEAR, FOG_FAR);
  const water = makeWater(uniforms, WATER_REACH);
  const sky = makeSky(uniforms, SKY_RADIUS);
  const sun = new DirectionalLight();
  const skyLight = new HemisphereLight();
  const scene = new Scene();
  scene.fog = fog;
  scene.add(camera, water, sky, sun, sun.target, skyLight);

  const env: View['env'] = { elevationDeg: 0, azimuthDeg: 0, twd: null, mps: null };
  const shift = { x: 0, y: 0 };
  const size = { width: 0, height: 0 };
  let mapMode = false;

  function setSun(azimuthDeg: number, elevationDeg: number): void {
    env.azimuthDeg = azimuthDeg;
    env.elevationDeg = elevationDeg;
    uniforms.uSunDir.value.fromArray(sunDirection(azimuthDeg, elevationDeg, scratchDirection));

    const light = lightingFor(elevationDeg, scratchLighting);
    setColour(uniforms.uSunColor.value, light.sun);
    setColour(uniforms.uZenith.value, light.zenith);
    setColour(uniforms.uHorizon.value, light.horizon);
    setColour(uniforms.uWater.value, light.water);
    setColour(uniforms.uGround.value, light.water, GROUND_SHADE);
    setColour(uniforms.uGlow.value, light.glow);
    uniforms.uFogColor.value.copy(uniforms.uHorizon.value);
    fog.color.copy(uniforms.uHorizon.value);

    // Light never comes from below the horizon: after sunset a dim rest of it still falls in low.
    sunDirection(azimuthDeg, Math.max(elevationDeg, SUN_LIGHT.lowestDeg), scratchDirection);
    sun.position.fromArray(scratchDirection).multiplyScalar(SUN_LIGHT.distance);
    sun.color.copy(uniforms.uSunColor.value);
    sun.intensity = light.sunI;
    skyLight.color.copy(uniforms.uZenith.value);
    skyLight.groundColor.copy(uniforms.uWater.value);
    skyLight.intensity = SKY_LIGHT_GAIN * light.amb;
  }

  function setWind(twd: number | null, mps: number | null, hs: number | null): void {
    env.twd = twd;
    env.mps = mps;
    const downwind = ((twd ?? DEFAULT_WIND.twd) + 180) * DEG;
    const speed = mps ?? DEFAULT_WIND.mps;
    uniforms.uDown.value.set(Math.sin(downwind), -Math.cos(downwind));
    uniforms.uChop.value = Math.min(MAX_CHOP, 0.35 + speed / 5);
    uniforms.uSwell.value = Math.min(MAX_SWELL, hs === null ? 0.01 + 0.006 * speed : hs / 2);
  }

  function resize(): void {
    const width = canvas.clientWidth || globalThis.innerWidth;
    const height = canvas.clientHeight || globalThis.innerHeight;
    size.width = width;
    size.height = height;
    const ratio = renderer.getPixelRatio();
    // The renderer rounds down; any other rounding here would make a new drawing buffer every frame.
    if (canvas.width !== Math.floor(width * ratio) || canvas.height !== Math.floor(height * ratio)) {
      renderer.setSize(width, height, false);
    }
    camera.aspect = width / Math.max(1, height);
    if (Math.abs(shift.x) > LEAST_SHIFT || Math.abs(shift.y) > LEAST_SHIFT) {
      camera.setViewOffset(width, height, -shift.x, -shift.y, width, height);
    } else {
      camera.clearViewOffset();
    }
  }

  function render(timeS: number, cam: Camera = camera): void {
    uniforms.uTime.value = timeS;
    water.position.set(snap(cam.position.x), 0, snap(cam.position.z));
    sky.position.copy(cam.position);
    renderer.render(scene, cam);
  }

  function setMapMode(on: boolean): void {
    mapMode = on;
    fog.near = on ? MAP_FOG.near : FOG_NEAR;
    fog.far = on ? MAP_FOG.far : FOG_FAR;
    uniforms.uFogNear.value = fog.near;
    uniforms.uFogFar.value = fog.far;
  }

  function swellAt(x: number, z: number): number {
    const down = uniforms.uDown.value;
    return swellHeight(x, z, down.x, down.y, uniforms.uSwell.value, uniforms.uTime.value);
  }

  setSun(180, 30);
  setWind(null, null, null);
  setMapMode(false);

  return {
    renderer,
    scene,
    camera,
    env,
    uniforms,
    sun,
    size,
    get mapMode() {
      return mapMode;
    },
    setSun,
    setWind,
    resize,
    setShift(x, y) {
      shift.x = x;
      shift.y = y;
    },
    render,
    setMapMode,
    swellAt,
  };
}

function pixelRatioCap(): number {
  const { screen } = globalThis;
  const isPhone = screen !== undefined && Math.min(screen.width, screen.height) < PHONE_SIDE_PX;
  return isPhone ? PIXEL_RATIO_CAP.phone : PIXEL_RATIO_CAP.other;
}

function setColour(target: Color, [red, green, blue]: Triple, shade = 1): void {
  target.setRGB(red * shade, green * shade, blue * shade, SRGBColorSpace);
}

function snap(metres: number): number {
  return Math.round(metres / WATER_STEP) * WATER_STEP;
}
