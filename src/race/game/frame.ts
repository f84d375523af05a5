import { clamp } from '#base/numbers';
import type { Frame } from './component';
import type { FrameStats, Game } from './game';
import { Steps, steer } from './steps';

/** After a pause, as when the page was hidden, no more than this much time passes at once, seconds. */
const LONGEST_STEP = 0.25;
const WRITE_MS = 90;
const TICK_MS = 250;
const KEPT_FRAMES = 120;

const scratchFrame: Frame = { now: 0, dt: 0 };

/** Draws the game for as long as the page lives. */
export function startLoop(game: Game): void {
  const steps = new Steps();
  let last = performance.now();
  let wroteAt = 0;
  let tickedAt = 0;

  function draw(now: number): void {
    // First, so that trouble in a frame does not stop the game.
    requestAnimationFrame(draw);
    const frame = scratchFrame;
    frame.now = now;
    frame.dt = clamp((now - last) / 1000, 0, LONGEST_STEP);
    last = now;
    count(game.stats, frame.dt);
    if (game.running) sail(game, frame, steps);
    game.world?.frame(game.running && !game.paused ? frame.dt : 0);
    if (game.running) show(game, frame);
  }

  function show({ race, components }: Game, frame: Frame): void {
    const { now } = frame;
    components.run('show', race!, frame);
    if (now - wroteAt >= WRITE_MS) {
      wroteAt = now;
      components.run('write', race!, frame);
    }
    if (now - tickedAt >= TICK_MS) {
      tickedAt = now;
      components.run('tick', race!, frame);
    }
  }

  requestAnimationFrame(draw);
}

function sail({ race, voyage, paused, input, components }: Game, frame: Frame, steps: Steps): void {
  if (!race || (paused && !voyage?.sail)) return;
  steer(input, race, frame.dt);
  if (voyage?.sail) voyage.sail(race, frame);
  else steps.run(race, frame.dt);
  for (const event of race.drain()) components.offer('raceEvent', event, race);
  components.run('sail', race, frame);
}

function count(stats: FrameStats, dt: number): void {
  stats.frames++;
  stats.ms.push(1000 * dt);
  if (stats.ms.length > KEPT_FRAMES) stats.ms.shift();
  let total = 0;
  for (let i = 0; i < stats.ms.length; i++) total += stats.ms[i]!;
  stats.fps = total ? (1000 * stats.ms.length) / total : 0;
}
