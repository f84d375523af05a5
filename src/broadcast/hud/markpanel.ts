/*
 * Shows the leg, the next mark and the distance to it for the first boat on the board that is
 * still racing. The panel is hidden in training, outside the racing phase and when that boat has
 * no next mark. The board's own distance is preferred; otherwise it is measured from the boat's
 * displayed position.
 */
import { escapeHtml } from '#base/html';
import { t } from '#texts/lang';
import type { BoardRow, RaceBoard } from '../board';
import { dist } from '../race/flat';
import { nextMark } from '../race/legs';
import { finishMiddle, projection } from './course';
import type { Overlay } from './overlay';
import { short } from './words';

const NAME_LETTERS = 12;

/** Where the leader is bound. */
export function showMarkPanel(overlay: Overlay, board: RaceBoard | null): void {
  const isRace = !overlay.tvs.training() && board?.phase === 'racing';
  const leader = isRace ? board.boats?.find(({ status }) => status === 'racing') : null;
  overlay.show('bc-mark', !!leader?.next);
  if (!leader?.next || !board) return;

  const { leg = '–', legs = '–', next } = leader;
  // Once a boat has finished, the first of those still racing is shown by name, not as "Leader".
  const isFirst = !board.boats?.some(({ status }) => status === 'finished');
  // Shortened before escaping, so that the cut can't fall inside an escaped character.
  const who = isFirst ? t('Leader') : escapeHtml(short(leader.name, NAME_LETTERS));
  const metres = distanceToNext(overlay, board, leader);
  const away = metres === null ? '–' : `${Math.round(metres)} m`;
  overlay.write(
    'bc-mark',
    `<div class="bc-k">${t('Leg {a}/{b}', { a: leg, b: legs })}</div>` +
      `<div class="bc-big">${next.id === 'finish' ? t('Finish') : escapeHtml(next.name)}</div>` +
      `<div class="bc-k2">${who} · <b class="tn">${away}</b></div>`,
  );
}

function distanceToNext({ tvs }: Overlay, board: RaceBoard, leader: BoardRow): number | null {
  // A distance of 0 is a valid answer and is returned as such.
  if (leader.dist_next_m != null) return leader.dist_next_m;
  const project = projection(board);
  const to = nextMark(leader, board.course, project, finishMiddle(board, project))?.pos;
  const place = tvs.disp(leader.boat_id);
  // Null when either end is unknown, which the panel shows as a dash.
  return to && place ? dist(project(place[1], place[0]), to) : null;
}
