/*
 * Turns what a `LiveRace` knows at the moment into the verdict on the race: the player's time and
 * place, a note, and the table of all boats. The player's official finish, a refusal to count it
 * and the results of the room are separate fields, any of which may still be empty, so every part
 * copes with that by itself. In the note and the place, a race that is not counted goes before an
 * official finish, and that before a lost line.
 */
import { make, pictured } from '#base/elements';
import { PENALTY_S } from '#race/sim/constants';
import type { ResultRow } from '#race/wire/messages';
import { t } from '#texts/strings';
import { fmtTime } from '../format';
import type { Verdict } from '../voyage';
import type { LiveRace } from './liverace';

type Told = Pick<LiveRace, 'official' | 'notCounted' | 'results' | 'isLost' | 'myId' | 'sailOf'>;

/** What the relay says of a race's end: to the player, and of everybody. */
export function verdictOf(live: Told): Verdict {
  const { official, results } = live;
  const note = make('p', { id: 'resNote', className: 'hint-line', textContent: noteOf(live) });
  return {
    time: official ? timeOf(official) : undefined,
    place: placeOf(live),
    lines: isUnjudged(live) && !results ? [note] : [note, roomResults(live)],
  };
}

/** The line was lost for good before the relay had its word on the player's finish. */
function isUnjudged({ isLost, official, notCounted }: Omit<Told, 'sailOf'>): boolean {
  return isLost && !official && !notCounted;
}

/** Undefined while the screen's own count has to do. Before the relay's word on the player, it may not have told yet who
 *  came in ahead: the line may be down. */
function placeOf({ notCounted, official, results, isLost, myId }: Told): string | undefined {
  if (notCounted) return t('dnf');
  if (!official) return '';
  // Gives -1 while there are no results, and also when the player's own row has no time.
  const place = results?.findIndex((row) => row.id === myId && isIn(row)) ?? -1;
  // The index counts from 0: index 2 among 5 rows is place 3 of 5. Rows without a time count among
  // the 5.
  if (place >= 0) return t('place', { p: place + 1, n: results!.length });
  return isLost ? '' : undefined;
}

function noteOf(live: Told): string {
  const { official, notCounted } = live;
  if (notCounted) return t(`liveNf_${notCounted}`);
  // Without an official finish the text depends on the line: while it holds the word may still
  // come, after its loss it no longer can.
  if (!official) return t(live.isLost ? 'liveNeverOfficial' : 'liveUnofficial');
  return official.sv ? `✓ ${t('liveOfficial')}` : t('liveNotTimed');
}

function roomResults(live: Told): HTMLElement {
  const { results } = live;
  const block = make('section', { id: 'liveRes' }, make('h3', { textContent: t('liveResults') }));
  if (!results) {
    const textContent = t(live.isLost ? 'liveNoResults' : 'liveWaitOthers');
    block.append(make('p', { className: 'hint-line', textContent }));
    return block;
  }
  const rows = results.map((row, i) => {
    const line = make('tr', { className: row.id === live.myId ? 'me' : '' });
    // The place is the row's position, so the rows must come in finishing order with those without
    // a time at the end; a boat without a time gets a dash.
    const place = isIn(row) ? i + 1 : '–';
    line.append(
      make(
        'td',
        {},
        `${place}. ${nameOf(row, live)} `,
        ...pictured(row.ai ? '🤖' : ''),
        row.flag ? ' ⚑' : '',
      ),
      make('td', { textContent: isIn(row) ? resultOf(row) : t('dnf') }),
    );
    return line;
  });
  block.append(make('table', {}, ...rows));
  if (results.some(({ flag }) => flag)) {
    block.append(make('p', { className: 'hint-line', textContent: t('liveFlagged') }));
  }
  return block;
}

function nameOf(row: ResultRow, live: Told): string {
  const sail = live.sailOf(row);
  return row.id === live.myId ? `${sail} (${t('you')})` : sail;
}

function resultOf(row: ResultRow & { rt: number }): string {
  // The time shown already holds the penalty, and the brackets tell how much of it that is.
  return row.pen ? `${timeOf(row)} (+${PENALTY_S * row.pen} s)` : timeOf(row);
}

function timeOf({ rt, pen }: { rt: number; pen: number }): string {
  // `rt` is in milliseconds and PENALTY_S in seconds: an `rt` of 600000 with a `pen` of 2 gives
  // 600 seconds plus twice PENALTY_S.
  return fmtTime(rt / 1000 + PENALTY_S * pen);
}

function isIn(row: ResultRow): row is ResultRow & { rt: number } {
  // Tests the type and not the value, so that a time of 0 would still count as a finish.
  return typeof row.rt === 'number';
}
