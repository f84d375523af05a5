import './penalties.css';

import { byId, make } from '#base/elements';
import type { RaceEvent } from '#race/sim/types';
import { t } from '#texts/strings';
import type { Component } from '../component';
import type { Game } from '../game';
import { Later } from '../later';

interface Penalty {
  why: string;
  state: 'owed' | 'done' | 'unserved';
  /** When it was done, race seconds. */
  doneAt: number;
}

/** A turn that is done stays on the list this long, seconds. */
const DONE_S = 8;
/** After the yellow flag's own message, seconds. */
const BAILING_NOTE = { after: 9.2, ms: 5000 };
const MARKS = { owed: '⟳', done: '✓', unserved: '+30 s' };

/** The list of what the player owes for broken rules. */
export function makePenalties({ toast }: Game): Component {
  const list = byId('penList');
  const later = new Later();
  let penalties: Penalty[] = [];
  let written = '';

  function write(turned: number): void {
    const next = penalties.find(({ state }) => state === 'owed');
    const rows = penalties.map((penalty) => rowOf(penalty, penalty === next ? turned : null));
    const text = rows.map((row) => row.join(' ')).join('\n');
    if (text === written) return;
    written = text;
    list.hidden = !rows.length;
    const isOwed = penalties.some(({ state }) => state === 'owed');
    list.replaceChildren(
      make('b', { textContent: t('penTitle') }),
      ...rows.map(([mark, line], i) => {
        const className = penalties[i]!.state;
        return make('div', { className }, make('span', { textContent: mark }), ` ${line}`);
      }),
      ...(isOwed ? [make('small', { textContent: t('penHow') })] : []),
    );
  }

  function clear(): void {
    later.clear();
    penalties = [];
    write(0);
  }

  return {
    raceLeft: clear,
    raceReset: clear,
    sail: (_, { dt }) => later.pass(dt),
    raceEvent(event, race) {
      if (!event.mine) return false;
      const { kind, added, what } = event;
      if (kind === 'yellowFlag' || kind === 'foul') {
        // A flag for somebody who owes a turn already asks for no second one.
        if (added || !penalties.some(({ state }) => state === 'owed')) {
          penalties.push({ why: reason(event), state: added ? 'unserved' : 'owed', doneAt: 0 });
        }
        if (kind === 'yellowFlag' && what === 'pump') {
          later.add(BAILING_NOTE.after, () => toast(t('bailIsFree'), BAILING_NOTE.ms));
        }
      } else if (kind === 'penaltyDone') {
        // Only one turn is owed at a time, so that it is the one that was done.
        for (const penalty of penalties) {
          if (penalty.state === 'owed') Object.assign(penalty, { state: 'done', doneAt: race.t });
        }
      } else if (kind === 'finished') {
        for (const penalty of penalties) if (penalty.state === 'owed') penalty.state = 'unserved';
      }
      return false;
    },
    write({ me, t: now }) {
      penalties = penalties.filter(({ state, doneAt }) => state !== 'done' || now - doneAt < DONE_S);
      write(me.pen?.turned ?? 0);
    },
  };
}

/** `turned` is how far the boat has come with the turn, degrees; null while it is not this one's turn. */
function rowOf({ why, state }: Penalty, turned: number | null): [mark: string, line: string] {
  const line = `${t('penTurn')} — ${why}`;
  if (state !== 'owed') return [MARKS[state], `${line} · ${t(state === 'done' ? 'penDone' : 'penUnserved')}`];
  if (turned === null) return [MARKS.owed, line];
  const d = Math.min(360, Math.round(Math.abs(turned)));
  return [MARKS.owed, `${line} · ${t('penProgress', { d })}`];
}

function reason({ kind, rule, what }: RaceEvent): string {
  const id = kind === 'yellowFlag' ? 'kinetics' : (rule ?? '');
  const key = `penWhy_${id}`;
  const why = t(key) === key ? id : t(key);
  // Only the name of what was done: an explanation may follow it behind a dash.
  return what ? `${why} · ${t(`what_${what}`).split(' — ')[0]}` : why;
}
