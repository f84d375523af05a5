import { followRecording } from '#race/recorded/follow';
import { stepMe } from '#race/recorded/ownstats';
import { t } from '#texts/strings';
import type { Component } from '../component';
import type { Game } from '../game';
import { Later } from '../later';
import { compare } from './comparison';
import { showFade } from './jump';
import { recordedVoyage } from './voyage';

/** Seconds after the start, when the first note is gone. */
const WIND = { after: 4.4, ms: 5000 };
const END = { ms: 2500, compareAfter: 1.8 };

/** Keeps a sail with its recording, from the first note to the last. */
export function makeRecorded(game: Game): Component {
  const later = new Later();
  /** The `endT` that was announced: a jump moves it. */
  let ended: number | null = null;
  /** The race time of the frame before. */
  let sailedTo = 0;
  return {
    raceBegins(race) {
      const voyage = recordedVoyage(game);
      ended = null;
      sailedTo = race.t;
      if (!voyage) return;
      const { note, windText } = voyage.run;
      const text = [note, windText].filter(Boolean).join(' · ');
      later.add(WIND.after, () => game.toast(text, WIND.ms));
    },
    raceLeft() {
      later.clear();
      showFade(false);
    },
    sail(race, { dt }) {
      const voyage = recordedVoyage(game);
      if (!voyage) return;
      later.pass(dt);
      const { run, me, isJumping } = voyage;
      followRecording(run, race);
      // Not the frame's own time, of which a slow device sails but a part.
      const sailed = race.t - sailedTo;
      sailedTo = race.t;
      if (isJumping) return;
      stepMe(me, race.me.st, sailed);
      const isHome = () => race.me.p.finished !== null;
      if (race.t < run.endT || ended === run.endT || isHome()) return;
      const end = run.endT;
      ended = end;
      game.say(t('sessEnd'), '', END.ms);
      later.add(END.compareAfter, () => {
        // Not when the player finished at the last moment, or has jumped to another one.
        if (!isHome() && run.endT === end) compare(game);
      });
    },
  };
}
