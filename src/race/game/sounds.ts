import type { World } from '#race/world/world';
import type { Component } from './component';
import type { Game } from './game';

/** Lets the race be heard; its horns sound as the race clock crosses them. */
export function makeSounds({ sound }: Game, world: World): Component {
  let heardUntil: number | null = null;
  return {
    raceBegins({ mode, seq }) {
      heardUntil = null;
      sound.horns =
        mode === 'free'
          ? []
          : [
              { t: -1000 * seq, pattern: '1short' },
              { t: 0, pattern: '1long' },
            ];
    },
    sail({ t, me }) {
      const ms = 1000 * t;
      sound.update(me.st.aws, me.st.v, ms, ms - (heardUntil ?? ms), true, world.timeS);
      heardUntil = ms;
    },
  };
}
