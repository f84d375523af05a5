import { Tails } from '#views/tails';
import type { Subject } from './subjects';

const SESSION_HOURS = 3;

declare global {
  interface Window {
    tails?: Tails;
    /** Times frames of a replay apart from the drawing itself; see bench/tails.bench.ts. */
    measureTails?: (frames: number) => TailFigures;
  }
}

export interface TailFigures {
  /** Mean ms of a frame's script, and that of the first frame after a jump. */
  script: number;
  jump: number;
  /** Draw calls that the tails add. */
  calls: number;
  vertices: number;
}

/** tails=2, 10 or all: the tracks of the fleet, three hours of them; colour=speed, tack, acc … says what they show. */
export const tails: Subject = (length, { view, keys, wind }) => {
  let t = Number(keys.get('t') ?? 5) * 1000;
  return (_timeS, dt) => {
    const { fleet } = window;
    if (!fleet) return;
    if (!window.tails) {
      const source = { sample: fleet.tracks.sample, onUpdate: null };
      const meta = { start: t - SESSION_HOURS * 3_600_000, end: t + 3_600_000 };
      window.tails = new Tails(view, fleet, source, meta, fleet.myId);
      window.tails.setMode(length);
      window.tails.setMeaning(keys.get('colour') ?? 'boat');
      window.tails.setWind(wind.twd);
      window.measureTails = (frames) => measure(window.tails!, view, frames);
    }
    if (!keys.has('t')) t += dt * 1000;
    window.tails.update(t);
  };
};

function measure(drawn: Tails, view: Parameters<Subject>[1]['view'], frames: number): TailFigures {
  view.renderer.setAnimationLoop(null);
  // Drawn in software, a full picture would take most of the time.
  view.renderer.setPixelRatio(0.1);
  const frame = (t: number) => {
    const began = performance.now();
    drawn.update(t);
    drawn.group.updateMatrixWorld();
    return performance.now() - began;
  };
  // Long enough for the whole tracks to be there.
  for (let i = 0; i < 1000; i++) frame(5000);
  const began = performance.now();
  for (let i = 0; i < frames; i++) frame(5000 + i * 16.7);
  const script = (performance.now() - began) / frames;
  view.render(0);
  const { vertices } = drawn.stats();
  const { calls } = view.renderer.info.render;
  drawn.setMode('0');
  drawn.update(5000);
  view.render(0);
  const callsWithout = view.renderer.info.render.calls;
  drawn.setMode('2');
  drawn.reset(drawn.tEnd);
  return { script, jump: frame(-3_600_000), calls: calls - callsWithout, vertices };
}
