/*
 * Keeps the animation loop of a cast going and hands the page the controls for it. Each pass asks
 * for the next one, then measures the time since the last and has the frame drawn, unless the cast
 * is paused or its drawing context is lost. Failures go to the page through `onFail`, which may
 * call `stop` or `setActive` while a frame is still running.
 */
import type { CastController } from '../types';
import type { Cast } from './cast';
import type { OnFail } from './failure';
import { drawFrame } from './frame';
import { FrameRate } from './framerate';
import { ScreenPoints } from './screenpoints';
import { strike } from './stage';
import { TackList } from './tacklist';

/** Up to this detail sharp pictures cost more than they give. */
const PLAIN_TIER = 1;
const SHARPEST = 2;

/** Draws the cast for as long as it runs. */
export function run(cast: Cast, onFail: OnFail): CastController {
  const { director, fleet, tracks, view, cams, canvas } = cast;
  const points = new ScreenPoints(cast);
  const tacks = new TackList(cast);
  let last = performance.now();
  const rate = new FrameRate(last);
  let isActive = true;
  let isLost = false;
  let asked = requestAnimationFrame(frame);

  // Takes no event when the context was gone before the listener was there to hear of it.
  const lose = (event?: Event) => {
    event?.preventDefault();
    isLost = true;
    onFail('lost');
  };
  canvas.addEventListener('webglcontextlost', lose);
  // While the boats were still loading.
  if (view.renderer.getContext().isContextLost()) lose();

  function frame(now: number): void {
    // Asked for before any return, so a paused loop goes on ticking and `setActive` has nothing to
    // start; `asked` is then the request that `stop` must cancel.
    asked = requestAnimationFrame(frame);
    if (!isActive || isLost) return;
    const elapsed = Math.max(0, now - last);
    last = now;
    if (rate.count(now)) {
      if (rate.isTooSlow(now, fleet.tier > 0) && !document.hidden) {
        onFail('slow');
        // The page may have stopped it; else a slow picture is better than one that stands.
        if (!isActive) return;
      }
      sharpen();
    }
    drawFrame(cast, now, elapsed);
  }

  function sharpen(): void {
    const ratio = fleet.tier <= PLAIN_TIER ? 1 : Math.min(devicePixelRatio, SHARPEST);
    // In three.js setting the ratio resizes the drawing buffer, so it is done only on a change.
    if (view.renderer.getPixelRatio() !== ratio) view.renderer.setPixelRatio(ratio);
  }

  return {
    ...{ director, fleet, tracks, view, cams },
    frameInfo: () => points.read(rate.fps),
    tacks: () => tacks.read(performance.now()),
    setActive(on) {
      isActive = on;
      if (!on) return;
      // Else the whole pause would count as the next frame's elapsed time.
      last = performance.now();
      rate.restart(last);
    },
    stop() {
      isActive = false;
      cancelAnimationFrame(asked);
      cast.live?.stop();
      strike(cast);
    },
    setTier(tier) {
      fleet.tierTop = tier;
      fleet.tier = tier;
    },
    get fps() {
      return rate.fps;
    },
    get tier() {
      return fleet.tier;
    },
  };
}
