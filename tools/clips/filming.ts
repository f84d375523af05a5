import type { PerspectiveCamera } from 'three';
import type { Take } from './takes';

/** The replay page's handle, as far as somebody who films needs it. */
declare const __replayhub: {
  cams: { update(): boolean };
  clock: { t: number; playing: boolean };
  timeline: { seekTo(t: number): void };
  tracks: { sample(boat: string, t: number): { x: number; z: number } | null };
  fleet: { fpsLow: number };
  api: { json(path: string): Promise<{ started_at_ms: number }> };
  proj: { toLatLon(x: number, z: number): [number, number] };
  view: { camera: PerspectiveCamera; renderer: { domElement: HTMLCanvasElement } };
};
declare global {
  interface Window {
    /** Has the page draw a frame so many ms after the last one, and gives it as a JPEG's address. */
    nextFrame(ms: number): string;
    /** Takes the page's frames into one's own hand, as soon as it asks for one. */
    holdFrames(): Promise<void>;
    /** Gives them back. */
    letFramesGo(): void;
  }
}

/** Before the page's own scripts: makes its frames come when they are asked for, however long each takes to draw. */
export function takeOverFrames(): void {
  const waiting: FrameRequestCallback[] = [];
  const request = window.requestAnimationFrame.bind(window);
  const paper = document.createElement('canvas');
  let now = 0;
  let isHeld = false;
  let tellHeld = () => {};
  window.requestAnimationFrame = (draw) => {
    if (!isHeld) return request(draw);
    tellHeld();
    return waiting.push(draw);
  };
  window.holdFrames = () => {
    isHeld = true;
    return new Promise((resolve) => {
      tellHeld = () => {
        now = performance.now();
        tellHeld = () => {};
        resolve();
      };
    });
  };
  window.letFramesGo = () => {
    isHeld = false;
    waiting.splice(0).forEach(request);
  };
  window.nextFrame = (ms) => {
    now += ms;
    for (const draw of waiting.splice(0)) draw(now);
    const picture = __replayhub.view.renderer.domElement;
    paper.width = picture.width;
    paper.height = picture.height;
    const ink = paper.getContext('2d')!;
    ink.drawImage(picture, 0, 0);
    // The replay's moment, so that picture and replay can be compared.
    const { t } = __replayhub.clock;
    const time = new Date(t).toLocaleTimeString('lt-LT', { timeZone: 'Europe/Vilnius' });
    const text = `${time}.${Math.floor((t % 1000) / 100)}`;
    ink.font = '600 15px monospace';
    const width = ink.measureText(text).width + 12;
    ink.fillStyle = 'rgb(0 0 0 / 55%)';
    ink.fillRect(6, 6, width, 22);
    ink.fillStyle = '#fff';
    ink.fillText(text, 12, 22);
    return paper.toDataURL('image/jpeg', 0.95);
  };
}

/** Puts the page's camera into the hand of whoever films, and the clock to the take's start. */
export async function aim({ boat, t_ms, of, hfov_deg, height }: Take): Promise<void> {
  const { cams, timeline, tracks, api, view, clock, fleet } = __replayhub;
  const { started_at_ms } = await api.json('/bounds');
  // However slowly it is drawn, the fleet keeps its detail.
  fleet.fpsLow = 0;
  timeline.seekTo(started_at_ms + t_ms);
  clock.playing = false;
  const half = (hfov_deg * Math.PI) / 360;
  cams.update = () => {
    const from = tracks.sample(boat, clock.t);
    const to = tracks.sample(of, clock.t);
    if (!from || !to) return false;
    const { camera } = view;
    // The own boat is behind the phone.
    const share = 2.2 / Math.hypot(to.x - from.x, to.z - from.z);
    camera.position.set(from.x + (to.x - from.x) * share, height, from.z + (to.z - from.z) * share);
    camera.lookAt(to.x, 1.1, to.z);
    // Nobody's hand is still on the water.
    const second = clock.t / 1000;
    camera.rotateY(0.012 * Math.sin(second * 1.3) + 0.006 * Math.sin(second * 3.1));
    camera.rotateX(0.008 * Math.sin(second * 1.9));
    camera.rotateZ(0.02 * Math.sin(second * 0.9));
    camera.fov = (Math.atan(Math.tan(half) / camera.aspect) * 360) / Math.PI;
    camera.updateProjectionMatrix();
    return true;
  };
}

/** Where the camera of the last frame was: [lat, lon, bearing, elevation, roll]. */
export function look(): number[] {
  const { proj, view } = __replayhub;
  const { x, z } = view.camera.position;
  const e = view.camera.matrixWorld.elements as unknown as number[];
  const degrees = 180 / Math.PI;
  const bearing = Math.atan2(-e[8]!, e[10]!) * degrees;
  const elevation = Math.asin(-e[9]!) * degrees;
  const roll = Math.atan2(-e[1]!, e[5]!) * degrees;
  return [...proj.toLatLon(x, z), (bearing + 360) % 360, elevation, roll];
}

export function play(): void {
  __replayhub.clock.playing = true;
}
