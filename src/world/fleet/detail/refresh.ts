import type { DataTexture, WebGLRenderer } from 'three';

/** What the renderer keeps of a texture that it has sent to the graphics card. */
interface Sent {
  __webglTexture?: WebGLTexture;
  __version?: number;
}

/** Sends a texture's new numbers, of which there are four to a pixel or a single whole one. For one that changes in every
 *  frame the renderer's own way costs more: it sets all up anew and writes a text about it. The first time is left to it. */
export function refresh({ properties, state, getContext }: WebGLRenderer, texture: DataTexture): void {
  const sent = properties.get(texture) as Sent | undefined;
  if (!sent?.__webglTexture || sent.__version === texture.version) return;
  const gl = getContext() as WebGL2RenderingContext;
  const { width, height, data } = texture.image;
  const isWhole = data instanceof Uint32Array;
  state.bindTexture(gl.TEXTURE_2D, sent.__webglTexture);
  state.pixelStorei(gl.UNPACK_FLIP_Y_WEBGL, false);
  state.pixelStorei(gl.UNPACK_PREMULTIPLY_ALPHA_WEBGL, false);
  state.pixelStorei(gl.UNPACK_ALIGNMENT, 4);
  gl.texSubImage2D(
    gl.TEXTURE_2D,
    0,
    0,
    0,
    width,
    height,
    isWhole ? gl.RED_INTEGER : gl.RGBA,
    isWhole ? gl.UNSIGNED_INT : gl.FLOAT,
    data,
  );
  sent.__version = texture.version;
}
