/*
 * Fills the top bar from two sources: the board, and the strip values that the page itself keeps.
 * Each cell is written separately, so a ticking clock leaves the others untouched. Where the board
 * has nothing to say, the page's values or an empty text stand in.
 */
import { escapeHtml } from '#base/html';
import { t } from '#texts/lang';
import type { RaceBoard } from '../board';
import { raceOver } from '../race/outcome';
import { KNOTS_PER_MPS } from '../race/speeds';
import type { TvPage } from '../tvs';
import { twdOf } from './course';
import type { Overlay } from './overlay';
import { cell, hms } from './words';

const NAMELESS = 'Ventrello';
/**
 * The tip lies at the bottom of the box, so unrotated it points down.
 */
const ARROW = 'M20 36 30 14 20 19 10 14Z';

/** The bar on top: the event, the race's state and clock, the wind and the time of day. */
export function showStrip(overlay: Overlay, board: RaceBoard | null): void {
  const { tvs } = overlay;
  const { name, F = '', C = '' } = tvs.strip ?? {};
  // An empty name is passed over as well as a missing one.
  overlay.write('bc-ev', escapeHtml(board?.session?.name || name || NAMELESS));
  overlay.write('bc-sub', escapeHtml(about(tvs, board)));
  overlay.write('bc-state', escapeHtml(stateOf(tvs, board)) + (F && ` <span class="bc-flags">${F}</span>`));
  overlay.write('bc-clock', escapeHtml(clockOf(tvs)));
  overlay.write('bc-wind', windOf(board));
  overlay.write('bc-time', escapeHtml(globalThis.TF?.time(tvs.now()) ?? ''));
  const clock = overlay.element('bc-clock');
  const classes = `tn ${C}`;
  // Set as a whole, so a class from the previous showing doesn't linger.
  if (clock.className !== classes) clock.className = classes;
}

function about(tvs: TvPage, board: RaceBoard | null): string {
  const parts = [tvs.replay() ? t('Replay') : t('Live')];
  if (board?.boats) parts.push(t('{n} boats', { n: board.boats.length }));
  return parts.join(' · ');
}

function stateOf(tvs: TvPage, board: RaceBoard | null): string {
  if (tvs.training()) return t('Training');
  if (!board) return '';
  // Asked before the phase, so a race that is over reads as finished even while the board still
  // says racing.
  if (raceOver(board, tvs.now())) return t('Finished');
  if (board.phase === 'racing' || board.phase === 'start') return t('Racing');
  return board.race?.state === 'sequence' ? t('Sequence') : (tvs.strip?.L ?? '');
}

function clockOf(tvs: TvPage): string {
  // In training the clock counts from the start of the sail, if that is known; otherwise the
  // strip's text is used.
  const since = tvs.training() && tvs.SB?.()?.sail_start_ms;
  return since ? hms(tvs.now() - since) : (tvs.strip?.T ?? '');
}

function windOf(board: RaceBoard | null): string {
  const twd = twdOf(board);
  // Tested against null, because 0 degrees is a real direction.
  if (twd === null) return '';
  const degrees = Math.round(twd);
  // The turn is clockwise: at 0 the arrow points down, at 90 to the left, as winds from north and
  // east blow on a map.
  const style = `fill:var(--bc-acc);transform:rotate(${degrees}deg)`;
  const arrow = `<svg viewBox="0 0 40 40" style="${style}"><path d="${ARROW}"/></svg>`;
  const mps = board?.wind?.mps;
  // For example 5 m/s is about 9.7 knots and shows as 10.
  const speed = mps == null ? '' : cell('tn', `${Math.round(mps * KNOTS_PER_MPS)} ${t('kn')}`);
  return arrow + cell('tn', `${degrees}°`) + speed;
}
