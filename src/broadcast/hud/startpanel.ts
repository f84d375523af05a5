import { t } from '#texts/lang';
import type { RaceBoard } from '../board';
import { type StartRow, startRows } from '../race/startrows';
import type { Overlay } from './overlay';
import { cell, chip, mmss, name, row } from './words';

/** It is there from so long before the gun to so long after it, ms. */
const SHOWN = { before: 60_000, after: 30_000 };
const ROWS = 8;
const NAME_LETTERS = 12;

/** How the boats lie to the start line. */
export function showStartPanel(overlay: Overlay, board: RaceBoard | null): void {
  const { tvs } = overlay;
  const ladder = tvs.training() ? null : board?.ladder;
  const toGun = (ladder?.gun_ms ?? 0) - tvs.now();
  const isShown = !!ladder && toGun <= SHOWN.before && toGun >= -SHOWN.after;
  overlay.show('bc-start', isShown);
  if (!board || !isShown) return;

  const isStarted = toGun <= 0;
  // A second is counted until it is over.
  const clock = isStarted ? t('Gun!') : `−${mmss(1000 * Math.floor((toGun + 999) / 1000))}`;
  const overEarly = isStarted ? (board.start?.ocs ?? []) : [];
  // After the gun the ladder keeps to what it was then.
  const rows = startRows(ladder, isStarted ? null : (id) => tvs.sog(id)).slice(0, ROWS);
  const lines = rows.map((boat) => {
    const { id, over, ttl } = boat;
    const isOver = over || overEarly.includes(id);
    const shown = board.boats?.find(({ boat_id }) => boat_id === id)?.name ?? boat.name;
    return row(
      `bc-row${isOver ? ' over' : ''}`,
      chip(tvs.colorOfId(id) ?? '') +
        name(shown, NAME_LETTERS) +
        cell('bc-v tn', distance(boat, isOver, isStarted)) +
        cell('bc-v2 tn', isOver || ttl === null ? '' : `${Math.round(ttl)} s`),
    );
  });
  const head = `<div class="bc-h"><span>${t('Start line')}</span><span class="tn">${clock}</span></div>`;
  overlay.write('bc-start', head + lines.join(''));
}

function distance({ dist }: StartRow, isOver: boolean, isStarted: boolean): string {
  if (!isOver) return `${Math.round(Math.max(0, dist))} m`;
  return isStarted ? 'OCS' : t('{d} m over', { d: Math.abs(dist).toFixed(0) });
}
