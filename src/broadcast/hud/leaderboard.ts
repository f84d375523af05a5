/*
 * Lists the boats page by page with place, speed and gap, or by name with speed and heel in
 * training. Each call to show notes the ranks, turns the page when its time is up, and writes the
 * rows of that page. Gaps are worked out over the whole fleet before the rows are written, so they
 * don't depend on the page. The ids kept beside the markup tell the page's other code which boats
 * are in view.
 */
import { t } from '#texts/lang';
import type { BoardRow, RaceBoard } from '../board';
import { gapsMetres } from '../race/gaps';
import { resultStatus } from '../race/outcome';
import { PlaceHistory } from '../race/places';
import { KNOTS_PER_MPS } from '../race/speeds';
import { legAxes, projection } from './course';
import type { Overlay } from './overlay';
import { behind, cell, chip, hms, knots, name, row } from './words';

const ROWS = 10;
const PAGE_MS = 8000;
const NAME_LETTERS = 13;

/** Who leads, and by how much; ten boats at a time. */
export class Leaderboard {
  /** The boats of the present page, top to bottom. */
  ids: string[] = [];
  /**
   * Takes the ranks of racing and finished boats at every showing outside training; raceRow asks
   * it for the places won or lost.
   */
  private readonly places = new PlaceHistory();
  /**
   * Counted from 0, but shown from 1.
   */
  private page = 0;
  private turnedAt = performance.now();

  constructor(private readonly overlay: Overlay) {}

  show(board: RaceBoard | null, now: number): void {
    const { overlay, places } = this;
    const { tvs } = overlay;
    const isTraining = tvs.training();
    // A copy, because sorting for training would otherwise reorder the board's own list. The rows
    // themselves stay the same objects, on which raceGaps relies to recognise the leader.
    const rows = [...(board?.boats ?? [])];
    if (isTraining) rows.sort((a, b) => a.name.localeCompare(b.name));
    else
      places.note(new Map(rows.filter(isRanked).map(({ boat_id, rank }) => [boat_id, rank ?? 0])), tvs.now());

    const isBefore = !board || board.phase === 'prestart' || board.phase === 'idle';
    overlay.write('bc-lbh', isTraining || isBefore ? t('Boats') : t('Leaderboard'));
    const pages = this.turn(rows.length, now);
    overlay.write('bc-lbp', pages > 1 ? `${this.page + 1}/${pages}` : '');
    // Page 1 holds rows 10 to 19; the last page may be shorter.
    const shown = rows.slice(this.page * ROWS, (this.page + 1) * ROWS);
    this.ids = shown.map(({ boat_id }) => boat_id);
    const write = isTraining || !board ? this.trainingRow : this.raceRow(board);
    overlay.write('bc-rows', shown.map(write).join(''));
    overlay.element('bc-rows').classList.toggle('tr', isTraining);
  }

  /** Answers how many pages there are. */
  private turn(rows: number, now: number): number {
    // An empty list still has one page, which keeps the remainder below from dividing by zero.
    const pages = Math.max(1, Math.ceil(rows / ROWS));
    if (now - this.turnedAt > PAGE_MS) {
      this.turnedAt = now;
      this.page = (this.page + 1) % pages;
    }
    // The fleet may shrink between turns: on page 2 with only 10 boats left there is one page, so
    // it goes back to 0.
    if (this.page >= pages) this.page = 0;
    return pages;
  }

  /**
   * An arrow function in a field, since show passes it to map without its object.
   */
  private readonly trainingRow = (boat: BoardRow): string => {
    const { tvs } = this.overlay;
    const speed = speedOf(boat, tvs.sog(boat.boat_id));
    const heel = tvs.heel(boat.boat_id);
    return row(
      'bc-row',
      chip(tvs.colorOf(boat)) +
        name(boat.name, NAME_LETTERS) +
        cell('bc-v tn', `${speed === null ? '–' : knots(speed)}<small>${t('kn')}</small>`) +
        cell('bc-v2 tn', heel == null ? '' : `${Math.abs(Math.round(heel))}°`),
      boat.boat_id,
    );
  };

  private raceRow(board: RaceBoard): (boat: BoardRow) => string {
    const { tvs } = this.overlay;
    // Once per writing, not once per row: it goes through every boat.
    const gapOf = raceGaps(board, this.overlay);
    return (boat) => {
      const { boat_id: id, rank } = boat;
      const isFirst = isRanked(boat) && rank === 1;
      const speed = speedOf(boat, tvs.sog(id));
      return row(
        `bc-row${isFirst ? ' lead' : ''}${boat.status === 'finished' ? ' fin' : ''}`,
        cell('bc-rk tn', (isRanked(boat) && rank) || '') +
          chip(tvs.colorOf(boat)) +
          name(boat.name, NAME_LETTERS) +
          arrow(this.places.delta(id, tvs.now())) +
          cell('bc-v tn', gapOf(boat)) +
          cell('bc-v2 tn', speed === null ? '' : knots(speed)),
        id,
      );
    };
  }
}

export function isRanked({ status }: BoardRow): boolean {
  return status === 'racing' || status === 'finished';
}

function speedOf({ sog_kn }: BoardRow, shown: number | null | undefined): number | null {
  // The page's own speed comes first, then the board's, brought from knots to metres per second:
  // 10 kn is about 5.14. Zero counts as a speed; only a missing one gives null.
  return shown ?? (sog_kn == null ? null : sog_kn / KNOTS_PER_MPS);
}

function arrow(placesWon: number): string {
  // The empty cell keeps the columns after it in place.
  if (!placesWon) return '<span></span>';
  return placesWon > 0 ? cell('bc-up', '▲') : cell('bc-dn', '▼');
}

/** What stands in a boat's gap cell. */
function raceGaps(board: RaceBoard, { tvs }: Overlay): (boat: BoardRow) => string {
  const rows = board.boats ?? [];
  const leader = rows.find(({ status }) => status === 'racing');
  const anyFinished = rows.some(({ status }) => status === 'finished');
  const project = projection(board);
  const positionOf = (id: string) => {
    const place = tvs.disp(id);
    // The place holds longitude first, while the projection wants latitude first.
    return place ? project(place[1], place[0]) : null;
  };
  const gaps = board.phase === 'racing' ? gapsMetres(rows, positionOf, legAxes(board, project)) : null;
  // Places are a moment older than positions: boats side by side would show their gaps in the wrong order.
  const inOrder = new Map<string, number>();
  // The largest gap so far, going down the board's order: measured gaps of 0, 12, 9 and 20 m are
  // shown as 0, 12, 12 and 20. A measured gap that is 0 or missing gives way to the board's
  // rounded gap_m.
  let most = 0;
  for (const { status, boat_id, gap_m } of rows) {
    if (status !== 'racing') continue;
    most = Math.max(most, gaps?.get(boat_id) || Math.round(gap_m ?? 0));
    inOrder.set(boat_id, most);
  }
  return (boat) => {
    const { status, rank, gap_s, finish, boat_id } = boat;
    if (status === 'finished') {
      // Finishers behind the first show their time gap; the first, or one without a positive gap,
      // shows its elapsed time, turned from seconds to ms.
      if (rank !== 1 && gap_s && gap_s > 0) return behind(gap_s);
      return finish ? hms(1000 * finish.elapsed_s) : '';
    }
    if (resultStatus(boat) === 'OCS') return cell('bc-ocs', 'OCS');
    if (status !== 'racing') return '';
    if (boat === leader) return anyFinished ? '' : t('Leader');
    // Present for sure: the loop above entered each racing boat of the same board.
    const metres = inOrder.get(boat_id)!;
    return metres > 0 ? `+${metres} m` : '';
  };
}
