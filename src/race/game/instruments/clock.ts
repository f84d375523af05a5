/*
 * Turns the race's state into the clock's two texts at each `write`. A voyage with a `clock` of
 * its own is asked first; otherwise `clockLines` chooses by mode, finish and the sign of the race
 * time. Target, distance and bearing are worked out anew from the race each time, and just the
 * last state of the warning is kept here.
 */
import { byId, setText } from '#base/elements';
import { bearing } from '#race/sim/angles';
import { legTarget } from '#race/sim/course';
import type { Race } from '#race/sim/race';
import { ruleText } from '#texts/ruletext';
import { t } from '#texts/strings';
import type { Component } from '../component';
import { fmtClock, fmtTime } from '../format';
import type { Game } from '../game';
import { kept } from './kept';

/** Seconds before the gun from which the clock wants to be looked at. */
const SOON = 10;

/** The race clock, and what comes next. */
export function makeClock(game: Game): Component {
  const isNarrow = matchMedia('(max-width: 519px)');
  const [main, sub] = [byId('clockT'), byId('clockS')];
  const warn = kept((isSoon: boolean) => byId('clock').classList.toggle('soon', isSoon));
  return {
    write(race) {
      const lines = game.voyage?.clock?.(race) ?? clockLines(race, isNarrow.matches);
      setText(main, lines[0]);
      setText(sub, lines[1]);
      // Both bounds are exclusive: at −9.5 the warning is on, at −10 and at 0 it is off.
      warn(race.mode !== 'free' && race.t < 0 && race.t > -SOON);
    },
  };
}

/**
 * The order of the cases matters: a finished boat keeps its own time while the race time runs on,
 * and the last two returns can rely on a negative `now`, hence `-now`.
 */
function clockLines(race: Race, isNarrow: boolean): [main: string, sub: string] {
  const { mode, me, t: now, course } = race;
  if (mode === 'free') return [t('free'), ''];
  if (me.p.finished !== null) return [fmtTime(me.finishTime), t('finished')];
  if (now >= 0 && isNarrow) return [fmtTime(now), `${targetText(race)}${metresTo(race)}`];
  // The first entry of `legs` isn't counted: with 5 entries `n` is 4, and a boat still at leg 0
  // reads as on leg 1.
  const leg = t('leg', { i: Math.max(1, me.p.leg), n: course.legs.length - 1 });
  if (now >= 0) return [fmtTime(now), `${leg} · ${targetText(race)}${wayTo(race)}`];
  const first = t('toMark', { m: markName(race, 1) });
  if (isNarrow) return [fmtClock(-now), `${t('startIn')} · ${first}`];
  return [`${t('startIn')} ${fmtClock(-now)}`, `${leg} · ${first}`];
}

function targetText(race: Race): string {
  const { leg, ocs } = race.me.p;
  if (ocs) return `⚠ ${ruleText('ocsShort')}`;
  const kind = race.course.legs[leg]?.kind;
  if (kind === 'gate') return t('toGate');
  if (kind === 'start' || kind === 'round') return t('toMark', { m: markName(race, Math.max(1, leg)) });
  return t('toFinish');
}

/** The marks of a recorded session have names of their own. */
function markName({ course }: Race, leg: number): string {
  const target = legTarget(course, leg);
  // Without a generic course, or without a name on the target, the answer is '1'.
  return (course.generic && target && 'name' in target && String(target.name)) || '1';
}

function wayTo(race: Race): string {
  const way = nextWay(race);
  return way ? ` · DTM ${way.metres} m · BRG ${way.towards}°` : '';
}

function metresTo(race: Race): string {
  const way = nextWay(race);
  return way ? ` · ${way.metres} m` : '';
}

function nextWay(race: Race): { metres: number; towards: number } | null {
  const next = race.next();
  if (!next) return null;
  const { x, z } = race.me.st;
  const [east, south] = [next.x - x, next.z - z];
  // The remainder is taken after rounding, so 359.6 becomes 360 and then shows as 0.
  return { metres: Math.round(Math.hypot(east, south)), towards: Math.round(bearing(east, south)) % 360 };
}
