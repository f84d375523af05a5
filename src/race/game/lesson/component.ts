/*
 * Runs the first race's lesson as hooks on the game. Its state is `pupil`, null while no lesson is
 * on, and `write` sets the page from it, so a new step or a null needs a call of `write` after it.
 * `raceBegins` holds the race and makes the pupil, `sail` hands frames to `learn`, and `end` lets
 * the race go and saves that the lesson was had.
 */
import { byId } from '#base/elements';
import type { World } from '#race/world/world';
import { t } from '#texts/strings';
import type { Component } from '../component';
import type { Game } from '../game';
import { learn, newPupil, type Pupil, STEPS } from './steps';

declare module '../game' {
  interface Game {
    /** The first race's lesson is on: it has the no-go fan and the player's eyes for itself, and the clock waits. */
    isTeaching?: boolean;
  }
}

/** The first race begins with a short lesson. */
export function makeLesson(game: Game, world: World): Component {
  const lesson = byId('lesson');
  const skip = byId('lessonSkip');
  const dial = document.getElementById('dial')!;
  let pupil: Pupil | null = null;
  skip.addEventListener('click', end);

  function write(): void {
    const step = pupil && STEPS[pupil.step];
    game.isTeaching = Boolean(step);
    document.body.classList.toggle('teaching', game.isTeaching);
    lesson.hidden = !step;
    dial.classList.toggle('pulse', step?.points === 'dial');
    world.showNoGo = step?.points === 'noGo' ? 1 : 0;
    if (!step) return;
    // The no-break space keeps the two arrows on one line.
    byId('lessonT').textContent = t(step.text).replace('◀ ▶', '◀\u00a0▶');
    byId('lessonN').textContent = `${pupil!.step + 1} / ${STEPS.length}`;
    skip.textContent = t('skip');
  }

  // Skip, pause and the last step all come here. The event is sent first, as it needs the pupil
  // that the next line drops.
  function end(): void {
    if (pupil) game.vstats?.ev('tut', endOf(pupil));
    pupil = null;
    write();
    game.race!.hold = false;
    game.prefs.learned = true;
    game.savePrefs();
  }

  return {
    // Leaving does not set `learned`, so the lesson can come again.
    raceLeft() {
      pupil = null;
      write();
    },
    raceBegins(race) {
      const { kind } = game.voyage!;
      if (kind !== 'solo' || race.mode === 'free' || !isWanted(game)) return;
      race.hold = true;
      pupil = newPupil();
      game.vstats?.ev('tut', { a: 'shown' });
      write();
    },
    sail(race, { dt }) {
      if (!pupil || !learn(pupil, race, game.input.rudder, dt)) return;
      if (pupil.step < STEPS.length) write();
      else end();
    },
    relang: write,
    action(action) {
      if (!pupil || action !== 'pause') return false;
      end();
      return true;
    },
  };
}

function isWanted({ address, prefs }: Game): boolean {
  return address.learn ?? !(prefs.learned || address.go);
}

function endOf({ step }: Pupil): object {
  // With four steps, finishing leaves `step` at 4 and reports 3; skipping during the second
  // reports 1.
  return step < STEPS.length ? { a: 'skipped', step } : { a: 'completed', step: STEPS.length - 1 };
}
