/*
 * Answers the `startsResult` event with a spoken verdict, a button for another start and a toast
 * that waits its turn in `later`. The button resets the same race and tells the components; that
 * `raceReset`, like `raceLeft`, hides the button and drops the waiting toast.
 */
import { byId } from '#base/elements';
import type { Race } from '#race/sim/race';
import type { StartsOutcome } from '#race/sim/types';
import type { World } from '#race/world/world';
import { t } from '#texts/strings';
import type { Component } from '../component';
import { fmtKnots } from '../format';
import type { Game } from '../game';
import { Later } from '../later';
import { takeSheet } from '../start/racescreen';

const VERDICT_MS = 6000;
const GO_ON = { after: 6.5, ms: 4000 };

/** Tells how a practice start went, and offers another one. */
export function makePractice(game: Game, world: World): Component {
  const { say, toast, components } = game;
  const button = byId('againStartBtn');
  const later = new Later();
  const forget = () => {
    later.clear();
    button.hidden = true;
  };
  button.addEventListener('click', () => {
    const { race } = game;
    // A race stays on the game after it was left, so having one is not enough: it must also be
    // running.
    if (!race || !game.running) return;
    race.reset();
    takeSheet(game, race);
    world.cam.init = false;
    components.tell('raceReset', race);
  });
  return {
    raceLeft: forget,
    raceReset: forget,
    sail: (_, { dt }) => later.pass(dt),
    raceEvent({ kind }, race) {
      if (kind !== 'startsResult') return false;
      const outcome = race.result as StartsOutcome;
      say(verdict(outcome, race), outcome.ocs ? 'rule' : 'good', VERDICT_MS);
      button.textContent = t('startAgain');
      button.hidden = false;
      later.add(GO_ON.after, () => toast(t('m_keepSailing'), GO_ON.ms));
      return true;
    },
  };
}

function verdict({ gunGap, ocs, crossed }: StartsOutcome, { me }: Pick<Race, 'me'>): string {
  const metres = Math.round(Math.abs(gunGap ?? 0));
  // The sign only picks the text: -3.4 gives `mOver` with 3, and 3.4 gives `mFrom` with 3. Zero
  // counts as `mFrom`.
  const gap = gunGap === null ? '–' : t(gunGap < 0 ? 'mOver' : 'mFrom', { m: metres });
  const started = crossed === null ? t('notYet') : t('afterGun', { s: crossed.toFixed(1) });
  // An early start takes the place of the crossing time, even when there is one.
  return t('m_startsResult', {
    gap,
    when: ocs ? t('overEarly') : started,
    spd: `${fmtKnots(me.st.v)} kn`,
  });
}
