/** Why there is no 3D picture: the browser can't draw it, the session can't be read, the drawing context is gone, or
 *  frames have been too slow for a while. */
export type FailureKind = 'webgl' | 'load' | 'lost' | 'slow';

export type OnFail = (kind: FailureKind, error?: unknown) => void;

/** Ends the mounting. */
export class CastFailure extends Error {
  override name = 'CastFailure';

  constructor(
    readonly kind: FailureKind,
    readonly reason?: unknown,
  ) {
    super(`no 3D picture: ${kind}`);
  }
}
