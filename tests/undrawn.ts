import type { Page } from 'playwright-core';

const WHY = 'Nothing is drawn on this page: open it with { draws: true }.';

/** Has a page's 3D pictures stay empty, which saves most of a test's time. The browser still checks each draw call, but for
 *  no points at all. Whoever looks at such a picture is told. */
export async function drawNothing(page: Page): Promise<void> {
  await page.addInitScript(emptyPictures, WHY);
  page.screenshot = () => Promise.reject(new Error(WHY));
}

/** Runs in the page: it may use nothing from outside. */
function emptyPictures(why: string): void {
  /** Which argument says how much is drawn. */
  const AMOUNTS: Record<string, number> = {
    drawArrays: 2,
    drawElements: 1,
    drawRangeElements: 3,
    drawArraysInstanced: 2,
    drawElementsInstanced: 1,
    multiDrawArraysWEBGL: 5,
    multiDrawElementsWEBGL: 6,
    multiDrawArraysInstancedWEBGL: 7,
    multiDrawElementsInstancedWEBGL: 8,
  };
  const empty = new WeakSet<object>();
  type Call = (this: object, ...values: unknown[]) => unknown;
  type Calls = Record<string, Call>;

  function drawLess(calls: Calls): void {
    for (const [name, at] of Object.entries(AMOUNTS)) {
      const draw = calls[name];
      if (!draw) continue;
      calls[name] = function (...values) {
        values[at] = 0;
        return draw.apply(this, values);
      };
    }
  }

  const gl = WebGL2RenderingContext.prototype as unknown as Calls;
  drawLess(gl);
  const { getExtension } = gl;
  const known = new WeakSet<object>();
  gl.getExtension = function (name) {
    const extension = getExtension!.call(this, name) as Calls | null;
    if (name === 'WEBGL_multi_draw' && extension && !known.has(extension)) {
      known.add(extension);
      drawLess(extension);
    }
    return extension;
  };
  gl.readPixels = () => {
    throw new Error(why);
  };

  const { getContext } = HTMLCanvasElement.prototype;
  HTMLCanvasElement.prototype.getContext = function (this: HTMLCanvasElement, ...wanted: [string]) {
    const context = getContext.apply(this, wanted);
    if (context instanceof WebGL2RenderingContext) empty.add(this);
    return context;
  } as typeof getContext;
  for (const owner of [CanvasRenderingContext2D, OffscreenCanvasRenderingContext2D, HTMLCanvasElement]) {
    const calls = owner.prototype as unknown as Calls;
    for (const name of ['drawImage', 'toDataURL', 'toBlob']) {
      const look = calls[name];
      if (!look) continue;
      calls[name] = function (...values) {
        if (empty.has(this) || empty.has(Object(values[0]))) throw new Error(why);
        return look.apply(this, values);
      };
    }
  }
}
