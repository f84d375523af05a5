import { t } from '#texts/lang';
import type { BoardRow, RaceBoard } from '../board';
import { raceOver, resultStatus } from '../race/outcome';
import type { Overlay } from './overlay';
import { behind, cell, chip, hms, name, row } from './words';

const FINISHERS = 16;
const OTHERS = 10;
const PODIUM = 3;
const NAME_LETTERS = 20;
/** The last boat's finish is seen first, for no longer than this: a replay may stand still there, ms. */
const LONGEST_WAIT = 15_000;

/** Comes once the race is over for whoever watches. */
export class ResultsCard {
  /** The viewer has seen enough of it. */
  isPutAway = false;
  /** The page's clock when the race was over, ms; long ago once the card has been shown. */
  private dueAt: number | null = null;

  constructor(private readonly overlay: Overlay) {}

  show(board: RaceBoard | null, now: number): void {
    const { overlay, isPutAway } = this;
    const { tvs, root } = overlay;
    const isRace = !tvs.training();
    const rows = (isRace && board?.boats) || [];
    const finishers = rows.filter(({ status }) => status === 'finished');
    const isOver = isRace && raceOver(board, tvs.now());
    const isDue = tvs.forceResults() || (isOver && !this.waits(now));
    if (!isOver) this.dueAt = null;
    const isShown = finishers.length > 0 && isDue && !isPutAway;
    overlay.show('bc-res', isShown);
    root.classList.toggle('res', isShown);
    if (!isShown) return;

    const others = rows.filter(({ status }) => status !== 'finished');
    const state = board?.confirmed ? t('final') : t('provisional');
    const lines = [
      ...finishers.slice(0, FINISHERS).map((boat, place) => this.finisher(boat, place)),
      ...others.slice(0, OTHERS).map((boat) => this.other(boat)),
    ];
    overlay.write(
      'bc-res',
      `<div class="bc-h"><span>${t('Results')}</span><span>${state}</span></div>` +
        `<div class="bc-rgrid">${lines.join('')}</div>`,
    );
  }

  /** The card would cover the finish that the picture still shows. */
  private waits(now: number): boolean {
    const { tvs, cast } = this.overlay;
    this.dueAt ??= now;
    const isFinish = tvs.view3d() && cast?.director.shot?.kind === 'FINISH';
    if (isFinish && now - this.dueAt < LONGEST_WAIT) return true;
    this.dueAt = Number.NEGATIVE_INFINITY;
    return false;
  }

  private finisher(boat: BoardRow, place: number): string {
    const { gap_s, finish } = boat;
    return row(
      `bc-row${place < PODIUM ? ' pod' : ''}`,
      cell('bc-rk tn', place + 1) +
        this.named(boat) +
        cell('bc-v tn', finish ? hms(1000 * finish.elapsed_s) : '') +
        cell('bc-v2 tn', place > 0 && gap_s != null ? behind(gap_s) : ''),
    );
  }

  private other(boat: BoardRow): string {
    const status = cell('bc-v', resultStatus(boat));
    return row('bc-row dim', cell('bc-rk', '–') + this.named(boat) + status + cell('bc-v2', ''));
  }

  private named(boat: BoardRow): string {
    return chip(this.overlay.tvs.colorOf(boat)) + name(boat.name, NAME_LETTERS);
  }
}
