/** The page `robotbuoy/`: the robotic mark on a round patch of sea, as a card of the app. The app reads the title:
 *  "ready" once something has been drawn, "error" when anything fails. */
import {
  ACESFilmicToneMapping,
  CanvasTexture,
  CircleGeometry,
  Color,
  DirectionalLight,
  HemisphereLight,
  Mesh,
  MeshStandardMaterial,
  PerspectiveCamera,
  Scene,
  SRGBColorSpace,
  WebGLRenderer,
} from 'three';
import { makeMark } from './buoy3d';
import { Turntable } from './turntable';

const EYE = { fov: 30, near: 0.1, far: 60, at: [0, 2, 7.6], toward: [0, 1.05, 0] } as const;
/** A frame after a pause moves things on by no more, seconds. */
const LONGEST_STEP_S = 0.05;
const PROPELLER_RAD_PER_S = 9;

const sayError = () => {
  document.title = 'error';
};
addEventListener('error', sayError);
addEventListener('unhandledrejection', sayError);

const keys = new URLSearchParams(location.search);
const canvas = document.getElementById('c') as HTMLCanvasElement;
const renderer = makeRenderer();
const scene = new Scene();
// Not the renderer's clear colour: that one is gone when the device has taken the picture away and given it back.
scene.background = new Color(0xd8f1f8);
const camera = new PerspectiveCamera(EYE.fov, 1, EYE.near, EYE.far);
const mark = makeMark(Number(keys.get('n')) || 1, { holdText: keys.get('hold') || null, lite: true });
const turntable = new Turntable();
const size = { width: 0, height: 0 };
let isReady = false;
let lastS = nowS();

const sun = new DirectionalLight(0xffffff, 2.4);
sun.position.set(3, 6, 4);
scene.add(new HemisphereLight(0xe8f7ff, 0x0a6c8f, 1.7), sun, makeSea(), mark);

canvas.addEventListener('pointerdown', (event) => {
  turntable.press(event.clientX);
  canvas.setPointerCapture(event.pointerId);
});
canvas.addEventListener('pointermove', (event) => turntable.move(event.clientX, nowS()));
canvas.addEventListener('pointerup', () => turntable.release());
canvas.addEventListener('pointercancel', () => turntable.release());
addEventListener('resize', resize);

resize();
requestAnimationFrame(drawFrame);

function drawFrame(): void {
  const t = nowS();
  const dt = Math.min(LONGEST_STEP_S, t - lastS);
  lastS = t;
  // The app may load the page before it gives the view a height.
  if (canvas.clientWidth !== size.width || canvas.clientHeight !== size.height) resize();

  turntable.step(dt, t);
  mark.rotation.set(0.025 * Math.sin(1.1 * t), turntable.yaw, 0.03 * Math.sin(0.8 * t));
  mark.position.y = 0.03 * Math.sin(1.3 * t);
  for (const propeller of mark.userData.props) propeller.rotation.z += PROPELLER_RAD_PER_S * dt;
  renderer.render(scene, camera);

  if (!isReady && size.width > 1 && size.height > 1) {
    isReady = true;
    document.title = 'ready';
  }
  requestAnimationFrame(drawFrame);
}

function resize(): void {
  size.width = canvas.clientWidth;
  size.height = canvas.clientHeight;
  const [width, height] = [size.width || 1, size.height || 1];
  renderer.setSize(width, height, false);
  camera.aspect = width / height;
  camera.position.set(...EYE.at);
  camera.lookAt(...EYE.toward);
  camera.updateProjectionMatrix();
}

function makeRenderer(): WebGLRenderer {
  // Opaque: over a transparent web view, some devices show a see-through canvas as blank.
  const renderer = new WebGLRenderer({ canvas, antialias: true, alpha: false, powerPreference: 'low-power' });
  renderer.setPixelRatio(Math.min(2, devicePixelRatio || 1));
  renderer.outputColorSpace = SRGBColorSpace;
  renderer.toneMapping = ACESFilmicToneMapping;
  return renderer;
}

/** A disc that fades out toward its rim. */
function makeSea(): Mesh {
  const picture = document.createElement('canvas');
  picture.width = picture.height = 256;
  const pen = picture.getContext('2d')!;
  const water = pen.createRadialGradient(128, 128, 30, 128, 128, 128);
  water.addColorStop(0, 'rgba(25, 184, 196, 0.95)');
  water.addColorStop(0.7, 'rgba(10, 108, 143, 0.75)');
  water.addColorStop(1, 'rgba(10, 108, 143, 0)');
  pen.fillStyle = water;
  pen.fillRect(0, 0, 256, 256);
  const map = new CanvasTexture(picture);
  map.colorSpace = SRGBColorSpace;
  return new Mesh(
    new CircleGeometry(3.4, 64).rotateX(-Math.PI / 2),
    new MeshStandardMaterial({ map, transparent: true, roughness: 0.25, depthWrite: false }),
  );
}

function nowS(): number {
  return performance.now() / 1000;
}
