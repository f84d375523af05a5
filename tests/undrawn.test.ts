/*
 * Compares a page that draws with one that does not. `paint` runs inside the page and brings back
 * a pixel, the outcome of three ways to look at the canvas, and two WebGL error codes. The codes
 * have to be the same on both pages, while the looks and the screenshot succeed only where
 * something is drawn.
 */
import type { Browser } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { newPage, openBrowser } from './browser';

let browser: Browser;
beforeAll(async () => {
  browser = await openBrowser();
});
afterAll(() => browser?.close());

/** Covers a canvas with red, makes a mistake, and looks at both. */
function paint() {
  const canvas = document.createElement('canvas');
  const gl = canvas.getContext('webgl2')!;
  const program = gl.createProgram();
  for (const [type, text] of [
    [gl.VERTEX_SHADER, 'void main() { gl_Position = vec4(0, 0, 0, 1); gl_PointSize = 64.0; }'],
    [gl.FRAGMENT_SHADER, 'void main() { gl_FragColor = vec4(1, 0, 0, 1); }'],
  ] as const) {
    const shader = gl.createShader(type)!;
    gl.shaderSource(shader, text);
    gl.compileShader(shader);
    gl.attachShader(program, shader);
  }
  gl.linkProgram(program);
  gl.useProgram(program);
  // One point 64 pixels wide in the middle of a canvas of the default 300 by 150, hence the looks
  // at 150, 75.
  gl.drawArrays(gl.POINTS, 0, 1);
  const paper = document.createElement('canvas').getContext('2d')!;
  const looks = [
    () => paper.drawImage(canvas, 0, 0),
    () => canvas.toDataURL(),
    () => gl.readPixels(150, 75, 1, 1, gl.RGBA, gl.UNSIGNED_BYTE, new Uint8Array(4)),
  ].map((look) => {
    // Caught one by one, so that a refused look does not keep the next from being tried.
    try {
      look();
      return 'seen';
    } catch (error) {
      return (error as Error).message;
    }
  });
  // Filled by the first look; if that was refused, the paper is still blank and red is 0.
  const [red] = paper.getImageData(150, 75, 1, 1).data;
  // Reading an error clears it, so `bad` below can only come from the second draw.
  const good = gl.getError();
  // A framebuffer with nothing attached is incomplete, so drawing into it is a mistake even with
  // no points.
  gl.bindFramebuffer(gl.FRAMEBUFFER, gl.createFramebuffer());
  gl.drawArrays(gl.POINTS, 0, 1);
  return { red, looks, good, bad: gl.getError() };
}

/** What WebGL says of a picture without a place to draw it. */
const INVALID_FRAMEBUFFER_OPERATION = 0x0506;

test.each([true, false])(
  'WebGL tells a page of its mistakes, and only one that draws (%s) has a picture to look at',
  async (draws) => {
    const { page } = await newPage(browser, { draws });
    await page.goto('data:text/html,');
    const told = draws ? 'seen' : expect.stringContaining('Nothing is drawn');
    expect(await page.evaluate(paint)).toEqual({
      red: draws ? 255 : 0,
      looks: [told, told, told],
      good: 0,
      bad: INVALID_FRAMEBUFFER_OPERATION,
    });
    if (draws) await page.screenshot();
    else await expect(page.screenshot()).rejects.toThrow('Nothing is drawn');
  },
);
