/*
 * Connects the guide's advice to the 3D world, its button and the player's stored wish. At the
 * beginning of a race the wish decides whether the arrow is on; while it is, each `write` feeds
 * the race to `guideStep` and passes the advice on as arrow and words. The button's key action and
 * `game.guide` share one `toggle`.
 */
import { byId } from '#base/elements';
import { type GuideInput, guideStep, makeGuide, trafficOf } from '#race/cockpit/guide';
import type { Race } from '#race/sim/race';
import type { World } from '#race/world/world';
import { t } from '#texts/strings';
import type { Component } from '../component';
import type { Game } from '../game';
import { guideOnNow, wishGuide } from './guidewish';

declare module '../game' {
  interface Game {
    /** The beginner's arrow; there with the 3D picture. */
    guide?: { readonly on: boolean; toggle(): void };
  }
}

const TOAST_MS = 1500;

/** Shows a beginner where to go next. */
export function makeGuideArrow(game: Game, world: World): Component {
  const button = byId('guideBtn');
  let state = makeGuide();
  let on = false;

  function set(isOn: boolean): void {
    on = isOn;
    world.guide.setOn(on);
    if (!on) world.guideOut = null;
    button.classList.toggle('off', !on);
    button.ariaPressed = String(on);
  }

  // `on` still has its old value in the first two calls and the new one in the toast, because
  // `set` changes it in between.
  function toggle(): void {
    wishGuide(game, !on);
    set(!on);
    game.toast(t(on ? 'guideToastOn' : 'guideToastOff'), TOAST_MS);
  }

  game.guide = {
    // A getter, so that readers see the present state and not the one at creation.
    get on() {
      return on;
    },
    toggle,
  };
  // A fresh state, so that no advice carries over into another race or a restarted one.
  const begin = () => {
    state = makeGuide();
    world.guideOut = null;
  };
  return {
    raceBegins({ course }) {
      begin();
      button.hidden = Boolean(course.free);
      set(guideOnNow(game));
    },
    raceReset: begin,
    // `on` stays as it was; the next `raceBegins` asks `guideOnNow` again.
    raceLeft: () => world.guide.setOn(false),
    write(race) {
      if (!on) return;
      // A capsized boat goes nowhere, and how to right it is told where the guide's words stand.
      const isSilent = game.isTeaching || race.me.st.capsized > 0;
      const advice = isSilent ? null : guideStep(state, inputOf(race));
      world.guideOut = advice;
      // Without advice the empty text replaces the last words.
      world.guide.say(advice ? t(advice.key, advice.vars ?? {}) : '', Boolean(advice?.turn));
    },
    action(action) {
      if (action === 'guide') toggle();
      return action === 'guide';
    },
  };
}

function inputOf(race: Race): GuideInput {
  const { me, course, cls, vmg, t: now, gunT } = race;
  const { st, p } = me;
  return { st, p, course, cls, vmg, t: now, gunT, traffic: trafficOf(race) };
}
