import { OrthographicCamera, Vector3 } from 'three';
import { beforeEach, expect, test, vi } from 'vitest';
import { createScene, type View } from './scene';
import { KEYS, sunDirection } from './sun';

vi.mock('three', async (importOriginal) => ({
  ...(await importOriginal<typeof import('three')>()),
  WebGLRenderer: class {
    canvas: HTMLCanvasElement;
    ratio = 1;
    constructor(options: { canvas: HTMLCanvasElement }) {
      this.canvas = options.canvas;
    }
    getPixelRatio = () => this.ratio;
    setPixelRatio = (ratio: number) => {
      this.ratio = ratio;
    };
    setSize = vi.fn((width: number, height: number) => {
      this.canvas.width = Math.floor(width * this.ratio);
      this.canvas.height = Math.floor(height * this.ratio);
    });
    render = vi.fn();
  },
}));

let canvas: HTMLCanvasElement;
let view: View;

beforeEach(() => {
  canvas = { clientWidth: 390, clientHeight: 844, width: 300, height: 150 } as HTMLCanvasElement;
  view = createScene(canvas);
});

function screen(color: { getHexString(): string }): string {
  return color.getHexString();
}

function hex(triple: readonly number[]): string {
  return triple
    .map((part) =>
      Math.round(part * 255)
        .toString(16)
        .padStart(2, '0'),
    )
    .join('');
}

test('a new view is lit and has wind', () => {
  const { uDown, uChop, uSwell, uZenith, uFogNear, uFogFar } = view.uniforms;
  expect(uDown.value.x).toBeCloseTo(Math.SQRT1_2);
  expect(uDown.value.y).toBeCloseTo(-Math.SQRT1_2);
  expect(uChop.value).toBeCloseTo(0.95);
  expect(uSwell.value).toBeCloseTo(0.028);
  expect(screen(uZenith.value)).toBe(hex(KEYS[4]!.zenith));
  expect([uFogNear.value, uFogFar.value]).toEqual([250, 9000]);
});

test.each([
  { wind: [90, 0, null], down: [-1, 0], chop: 0.35, swell: 0.01 },
  { wind: [0, 10, null], down: [0, 1], chop: 1.8, swell: 0.07 },
  { wind: [180, 3, 0], down: [0, -1], chop: 0.95, swell: 0 },
  { wind: [180, 3, 2], down: [0, -1], chop: 0.95, swell: 0.45 },
] as const)('wind $wind on the water', ({ wind, down, chop, swell }) => {
  view.setWind(wind[0], wind[1], wind[2]);
  const { uDown, uChop, uSwell } = view.uniforms;
  expect(uDown.value.x).toBeCloseTo(down[0]);
  expect(uDown.value.y).toBeCloseTo(down[1]);
  expect(uChop.value).toBeCloseTo(chop);
  expect(uSwell.value).toBeCloseTo(swell);
});

test('a set sun colours the night and still lights from low above the horizon', () => {
  view.setSun(270, -20);
  expect(view.uniforms.uSunDir.value.y).toBeLessThan(0);
  expect(screen(view.uniforms.uFogColor.value)).toBe(hex(KEYS[0]!.horizon));
  const light = view.sun.position.clone().normalize();
  expect(light.distanceTo(new Vector3(...sunDirection(270, 8)))).toBeLessThan(1e-6);
});

test('the swell travels downwind within its amplitude', () => {
  view.setWind(270, 5, 0.6);
  const crest = (time: number) => {
    view.render(time);
    let best = 0;
    for (let x = 0; x < 11; x += 0.05) if (view.swellAt(x, 0) > view.swellAt(best, 0)) best = x;
    return best;
  };
  const start = crest(1);
  expect(crest(1.1)).toBeGreaterThan(start);
  expect(view.swellAt(start, 0)).toBeLessThanOrEqual(0.3);
});

test('resizing keeps a buffer that fits, at any pixel ratio, and shifts the picture', () => {
  view.renderer.setPixelRatio(1.75);
  view.resize();
  view.resize();
  expect(view.renderer.setSize).toHaveBeenCalledTimes(1);
  expect(view.camera.aspect).toBeCloseTo(390 / 844);

  const centre = () => new Vector3(0, 0, -10).applyMatrix4(view.camera.projectionMatrix);
  view.setShift(0.4, -0.3);
  view.resize();
  expect(centre().x).toBeCloseTo(0);
  view.setShift(39, 84.4);
  expect(centre().x).toBeCloseTo(0);
  view.resize();
  expect(centre().x).toBeCloseTo(0.2);
  expect(centre().y).toBeCloseTo(-0.2);
});

test('water and sky follow the drawing camera', () => {
  const overhead = new OrthographicCamera();
  overhead.position.set(13, 500, 3);
  view.render(0, overhead);
  const water = view.scene.getObjectByName('water')!;
  expect(water.position.toArray()).toEqual([16, 0, 0]);
  expect(view.scene.getObjectByName('sky')!.position.toArray()).toEqual([13, 500, 3]);
  view.camera.position.set(4, 2, -4);
  view.render(0);
  expect(water.position.x).toBe(8);
  expect(water.position.z).toBeCloseTo(0);
});

test('the 2D map sees no fog', () => {
  view.setMapMode(true);
  expect([view.mapMode, view.uniforms.uFogNear.value, view.uniforms.uFogFar.value]).toEqual([true, 1e7, 2e7]);
  view.setMapMode(false);
  expect([view.mapMode, view.uniforms.uFogNear.value, view.uniforms.uFogFar.value]).toEqual([
    false,
    250,
    9000,
  ]);
});
