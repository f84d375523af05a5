import { webgl2 } from '#base/webgl';
import { makeCast } from './cast/cast';
import { run } from './cast/controller';
import { CastFailure, type OnFail } from './cast/failure';
import { openSession } from './cast/session';
import { buildStage, followLive } from './cast/stage';
import type { TvPage } from './tvs';
import type { CastController } from './types';

export type { FailureKind, OnFail } from './cast/failure';
export { SLOW_FPS, SLOW_MS } from './cast/framerate';
export { webgl2 };

interface CastOptions {
  /** Its layout size is the picture's. A stopped cast leaves it unusable. */
  canvas: HTMLCanvasElement;
  tvs: TvPage;
  /** Told when there is no 3D picture, or none any more. */
  onFail: OnFail;
  /** Covers the picture; its opacity is the cast's. */
  fadeEl?: HTMLElement | null;
}

/** A session as television in 3D. Where it can't be had, `onFail` has been told why. */
export async function mountCast({
  canvas,
  tvs,
  onFail,
  fadeEl,
}: CastOptions): Promise<CastController | undefined> {
  try {
    if (!webgl2()) throw new CastFailure('webgl');
    const session = await openSession(tvs);
    const stage = await buildStage(session, canvas);
    const cast = makeCast(stage, tvs, fadeEl);
    if (!tvs.replay()) cast.live = followLive(cast, session.api, () => cast.t);
    return run(cast, onFail);
  } catch (failure) {
    if (failure instanceof CastFailure) onFail(failure.kind, failure.reason);
    else onFail('load', failure);
    return undefined;
  }
}
