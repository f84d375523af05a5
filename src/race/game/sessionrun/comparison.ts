/*
 * Ends a sail among recorded boats and sets the player beside them in a table. `compare` stops the
 * game and shows the sheet, and the voyage's `drawEnd` leads to `drawComparison`. Where the run
 * has recorded results, the rows are finish times in order of place; otherwise they are distances
 * and average speeds up to the moment reached. In both, the player is the row with the empty id.
 */
import './comparison.css';

import { make } from '#base/elements';
import type { OwnStats } from '#race/recorded/ownstats';
import { byPlace, sailedStats } from '#race/recorded/results';
import type { SessionRun } from '#race/recorded/run';
import type { Race } from '#race/sim/race';
import { t } from '#texts/strings';
import { chipBtn } from '../chrome/chips';
import { hintLine, row } from '../chrome/choices';
import { fmtKnots, fmtTime } from '../format';
import type { Game } from '../game';
import type { OpenedSession } from '../sessionpicker/opened';
import { momentText } from '../sessionpicker/times';

/**
 * `RecordedVoyage` passes itself as this, so its fields have to keep these names.
 */
export interface Sailed {
  run: SessionRun;
  session: OpenedSession;
  me: OwnStats;
}

/**
 * Under headings, `cells` needs one entry fewer than there are headings, as the name fills the
 * first column.
 */
interface Line {
  name: string;
  cells: string[];
  isMe: boolean;
}

/** Ends the sail, and shows how it went beside the recorded boats. */
export function compare(game: Game): void {
  // A jump still under way checks `running` before it lands, so it cannot move the race once this
  // is false.
  game.running = game.paused = false;
  game.vstats?.raceEnd('finished');
  void game.sheets.show('comparison');
}

/** The player among the recorded boats, with the ways on from there. */
export function drawComparison(card: HTMLElement, game: Game, sailed: Sailed): void {
  const { run, session } = sailed;
  const race = game.race!;
  // Race seconds to epoch ms, no further than the recording goes: with `endT` 600 and `race.t`
  // 602, the table stops at 600 s.
  const toMs = run.t0Ms + Math.min(race.t, run.endT) * 1000;
  if (run.results) card.append(make('h3', { textContent: t('sessRecTimes') }));
  const heads = run.results ? [] : ['sessColBoat', 'sessColDist', 'sessColAvg'];
  const lines = run.results ? raceLines(sailed, race) : sailLines(sailed, toMs);
  const headings = heads.map((key) => make('th', { scope: 'col', textContent: t(key) }));
  const rows = lines.map(({ name, cells, isMe }) =>
    make(
      'tr',
      { className: isMe ? 'me' : '' },
      make('th', { scope: 'row', textContent: name }),
      ...cells.map((textContent) => make('td', { textContent })),
    ),
  );
  const head = headings.length ? [make('tr', {}, ...headings)] : [];
  card.append(make('table', { className: 'compared' }, ...head, ...rows));
  const span = `${momentText(run.startMs, { bare: true })}–${momentText(toMs)}`;
  hintLine(card, [span, session.data.meta.name].filter(Boolean).join(' · '));

  const again = chipBtn(t('sessAgain'), true, () => void game.sailAgain());
  again.id = 'againBtn';
  const buttons = row(card);
  buttons.classList.add('go-bar');
  buttons.append(
    again,
    chipBtn(t('sessOther'), false, () => game.toSheet('sessions')),
    chipBtn(t('menu'), false, () => game.toMenu()),
  );
}

function raceLines({ run, session }: Sailed, { me }: Race): Line[] {
  const mine = { id: '', finished: me.finishTime ?? null, leg: me.p.leg };
  // Sorted as a copy, so `run.results` keeps its own order and never holds the player.
  const places = [...run.results!, mine].sort(byPlace);
  return places.map(({ id, finished }, i) => {
    const place = finished === null ? '–' : `${i + 1}.`;
    const time = finished === null ? t('dnf') : fmtTime(finished);
    return { name: `${place} ${nameOf(session, id)}`, cells: [time], isMe: !id };
  });
}

/** The fastest first. */
function sailLines({ run, session, me }: Sailed, toMs: number): Line[] {
  const { startMs, tracks } = run;
  // At least one second, so that a comparison right at the start does not divide by zero. 600,000
  // ms give 600 s, and 1800 m in them an average of 3 m/s.
  const seconds = Math.max(1, (toMs - startMs) / 1000);
  // A boat without stats for this span is left out, not shown with zeros.
  const fleet = session.data.split.fleet.flatMap(({ id }) => {
    const stats = sailedStats(tracks.fine.get(id), startMs, toMs);
    return stats ? { id, ...stats } : [];
  });
  return [...fleet, { id: '', dist: me.dist, avg: me.dist / seconds }]
    .sort((a, b) => b.avg - a.avg)
    .map(({ id, dist, avg }) => ({
      name: nameOf(session, id),
      cells: [`${Math.round(dist)} m`, `${fmtKnots(avg)} kn`],
      isMe: !id,
    }));
}

/** An empty id stands for the player. */
function nameOf({ data }: OpenedSession, id: string): string {
  if (!id) return t('you');
  // A boat that is in the results but not in the fleet goes by its id.
  return data.split.fleet.find((one) => one.id === id)?.name ?? id;
}
