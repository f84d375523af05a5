import './instruments.css';

import { byId, make, setText } from '#base/elements';
import { labelled } from '#race/cockpit/lines/windblock';
import { bearing } from '#race/sim/angles';
import type { Race } from '#race/sim/race';
import type { BoatClass, BoatState, NextTarget } from '#race/sim/types';
import { t } from '#texts/strings';
import type { Component } from '../component';
import { fmtKnots } from '../format';
import type { Game } from '../game';
import { kept } from './kept';
import { trimPlace, trimVerdict, trimWord, type Verdict } from './trim';

/** The heel that fills half of its bar, degrees. */
const FULL_HEEL = 45;
/** Past the best heel this much more is still good, degrees. */
const GOOD_HEEL = 6;
/** Share of the boat that has to be full of water before it is told. */
const WET = 0.15;

/** States of the boat that are worth a word, the worst first: only one is shown. */
const STATES: readonly [text: string, isSo: (st: BoatState, cls: BoatClass) => boolean][] = [
  ['st_capsized', ({ capsized }) => capsized > 0],
  ['st_broach', ({ broach }) => broach > 0],
  ['st_aground', ({ grounded }) => grounded > 0],
  ['planing', ({ planing }) => planing],
  ['water', ({ water }, cls) => cls.water !== undefined && water > WET],
];

/** The card: wind dial, speed, heading, trim and heel. */
export function makeInstruments(game: Game): Component {
  const isWide = matchMedia('(min-width: 600px) and (min-height: 431px)');
  const hasKeys = matchMedia('(pointer: fine)');
  const card = byId('hud');
  const [speed, trim] = [byId('spdV'), byId('ttWord')];
  const [heading, state] = [make('span'), make('span')];
  byId('spdS').replaceChildren(heading, state);
  const turnApparent = turner('dialApp');
  const turnTrue = turner('dialTrue');
  const turnMark = turner('dialMark');
  const steer = knob('steerKnob');
  const sheet = knob('sheetKnob');
  const judgeTrim = kept((verdict: Verdict) => {
    card.dataset.trim = verdict;
  });
  const placeTrim = kept((percent: number) => {
    byId('ttMark').style.left = `${percent}%`;
  });
  const fillHeel = kept((style: string) => {
    byId('heelFill').style.cssText = style;
  });
  const showPlaning = kept((isPlaning: boolean) => speed.classList.toggle('plane', isPlaning));
  const hideTrim = kept((isHidden: boolean) => {
    byId('tt').hidden = isHidden;
  });
  let target: NextTarget | null = null;

  return {
    show({ me }) {
      const { st } = me;
      turnApparent(Math.round(st.awa));
      turnTrue(Math.round(st.twa));
      if (target) turnMark(Math.round(bearing(target.x - st.x, target.z - st.z) - st.hdg));
      steer(game.input.rudder);
      sheet(game.input.sheet);
    },
    write(race) {
      const { st } = race.me;
      target = race.next();
      setText(speed, fmtKnots(Math.max(0, st.v)));
      showPlaning(st.planing);
      setText(heading, headingText(race, isWide.matches));
      setText(state, stateText(race));
      judgeTrim(trimVerdict(st));
      placeTrim(Math.round(trimPlace(st.trimErr)));
      setText(trim, t(trimWord(st)) + (hasKeys.matches ? keyFor(race) : ''));
      // The lens says the same, and better.
      hideTrim(game.lens?.visible === true);
      fillHeel(heelStyle(race));
    },
  };
}

function headingText({ me, assist }: Race, isWide: boolean): string {
  const { st } = me;
  const name = labelled('HDG', 'w_heading', isWide && assist === 'easy');
  return `${name} ${Math.round(st.hdg) % 360}° · ${t('heel')} ${Math.round(Math.abs(st.heel))}°`;
}

function stateText({ me, cls }: Race): string {
  const state = STATES.find(([, isSo]) => isSo(me.st, cls));
  return state ? ` · ${t(state[0])}` : '';
}

/** The key that mends the trim, for players who trim with keys. */
function keyFor({ me, assist }: Race): string {
  const { irons, trim } = me.st;
  if (assist !== 'sailor' || irons || trim === 'good') return '';
  return trim === 'luff' ? ' (W)' : ' (S)';
}

function heelStyle({ me, cls }: Race): string {
  const { heel } = me.st;
  const size = Math.abs(heel);
  const width = Math.min(50, Math.round((50 * size) / FULL_HEEL));
  const verdict = size < cls.heel.best + GOOD_HEEL ? 'good' : size < cls.heel.bad ? 'warn' : 'bad';
  return `left:${heel < 0 ? 50 - width : 50}%;width:${width}%;background:var(--${verdict})`;
}

/** Answers how to turn a part of the dial, in whole degrees. */
function turner(id: string): (degrees: number) => void {
  const part = document.getElementById(id)!;
  return kept((degrees) => part.setAttribute('transform', `rotate(${degrees})`));
}

/** Answers how to move a pad's knob; the style places it by `--at`. */
function knob(id: string): (at: number) => void {
  const { style } = byId(id);
  const move = kept((percent: number) => style.setProperty('--at', String(percent / 100)));
  return (at) => move(Math.round(100 * at));
}
