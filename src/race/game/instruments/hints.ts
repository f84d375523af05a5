/*
 * Watches the wind around the player's boat and shows one hint at a time, a shift before a gust.
 * Each `write` compares the wind with a slowly moving mean and, at intervals, asks `gustComing`
 * for a gust ahead. The same pass shows the push button for a grounded boat and marks the no-go
 * zone when the boat points too high. Mean and gust times last for one race and are reset with it.
 */
import '../chrome/pictures.css';

import { byId, pictured, setText } from '#base/elements';
import { angDiff, wrap360 } from '#base/geo';
import type { Race } from '#race/sim/race';
import type { World } from '#race/world/world';
import { t } from '#texts/strings';
import type { Component } from '../component';
import type { Game } from '../game';
import { gustComing } from './gusts';
import { kept } from './kept';

interface Hint {
  look: 'lift' | 'header' | 'gust';
  text: string;
}

/** How quickly the mean wind follows, per look: about a minute. */
const MEMORY = 0.0016;
/** A shift worth telling, degrees. */
const SHIFT = 4;
/** Closer to the wind than this a boat is beating, degrees. */
const BEATING = 70;
/** Seconds of the race. */
const GUST = { look: 1, shown: 3.5, pause: 14 };
const NO_GO = { strength: 0.8, margin: 8 };
const AGROUND_S = 0.4;

/** What a player who only steers is told about the wind, and the way off the shore. */
export function makeHints(game: Game, world: World): Component {
  const element = byId('hint');
  const push = byId('pushBtn');
  const showPush = kept((isAground: boolean) => {
    push.hidden = !isAground;
  });
  const show = kept((look: Hint['look'] | null) => {
    element.hidden = !look;
    element.className = `panel ${look ?? ''}`;
  });
  const write = kept((text: string) => element.replaceChildren(...pictured(text)));
  let meanTwd: number | null = null;
  let gustLookAt = 0;
  let gust: { hint: Hint; until: number } | null = null;

  // Tells a lift from a header by the side the wind is on. With a mean of 10° and a wind of 16°
  // the shift is 6: at `twa` 40 that is a lift, at `twa` −40 a header. The mean moves before any
  // return, so it also follows while no hint is due.
  function shiftHint({ me, t: now, course }: Race): Hint | null {
    const { twd, twa } = me.st;
    // The first look takes the present wind as the mean, so it finds no shift.
    meanTwd ??= twd;
    const shift = angDiff(meanTwd, twd);
    meanTwd = wrap360(meanTwd + MEMORY * shift);
    const isBeating = now > 0 && course.legs[me.p.leg]?.dir === 'up' && Math.abs(twa) < BEATING;
    const lifted = twa < 0 ? -shift : shift;
    if (!isBeating || Math.abs(lifted) <= SHIFT) return null;
    return lifted > 0 ? { look: 'lift', text: t('lift') } : { look: 'header', text: t('header') };
  }

  function gustHint(race: Race): Hint | null {
    const { t: now, me, mode } = race;
    if (mode === 'free' || me.p.finished !== null) return null;
    if (now >= gustLookAt) {
      gustLookAt = now + GUST.look;
      const side = gustComing(race, me.st);
      if (side) {
        gust = {
          hint: { look: 'gust', text: t(side < 0 ? 'gustLeft' : 'gustRight') },
          until: now + GUST.shown,
        };
        // Replaces the one-second interval set above: a gust found at 100 is shown until 103.5,
        // and the next look comes at 114.
        gustLookAt = now + GUST.pause;
      }
    }
    return gust && now < gust.until ? gust.hint : null;
  }

  function reset(): void {
    meanTwd = gust = null;
    // Race time is negative before the gun, so a zero here would hold back the first look until
    // then.
    gustLookAt = Number.NEGATIVE_INFINITY;
  }

  return {
    raceBegins() {
      reset();
      setText(push, t('pushOff'));
    },
    raceReset: reset,
    write(race) {
      const { st } = race.me;
      // Called for every way of steering, since it also moves the mean.
      const shift = shiftHint(race);
      const hint = race.assist === 'easy' ? (shift ?? gustHint(race)) : null;
      show(hint?.look ?? null);
      if (hint) write(hint.text);
      showPush(st.grounded > AGROUND_S);
      if (!game.isTeaching) world.showNoGo = isPinching(race) ? NO_GO.strength : 0;
    },
  };
}

function isPinching({ assist, t: now, seq, me, cls }: Race): boolean {
  const { twa, capsized } = me.st;
  // With a `noGo` of 40 the zone shows below 48° on either side, once the start sequence runs.
  return assist === 'easy' && now > -seq && Math.abs(twa) < cls.noGo + NO_GO.margin && capsized <= 0;
}
