import type { RaceBoard } from './board';
import { NewsBanner } from './hud/banner';
import { Leaderboard } from './hud/leaderboard';
import { showMarkPanel } from './hud/markpanel';
import { Overlay } from './hud/overlay';
import { ResultsCard } from './hud/results';
import { showShotName } from './hud/shotname';
import { showStartPanel } from './hud/startpanel';
import { showStrip } from './hud/strip';
import { Tags } from './hud/tags';
import { Training } from './hud/training';
import type { TvPage } from './tvs';
import type { CastController } from './types';

export interface HudController {
  /** The picture that the tags stand over; null takes it away. */
  attach(cast: CastController | null | undefined): void;
  /** Puts the results away, or shows them again. */
  dismissResults(): void;
  /** The boats on the leaderboard's present page, top to bottom. */
  rowIds(): string[];
}

/** The panels need not follow every frame, ms. */
const PANELS_EVERY = 240;
/** A board that is so much older than the last one comes from a seek back, ms. */
const SEEK_BACK = 5000;

/** Lays the information of the broadcast over the picture, for the rest of the page's life. */
export function mountHud(root: HTMLElement, tvs: TvPage): HudController {
  const overlay = new Overlay(root, tvs);
  const leaderboard = new Leaderboard(overlay);
  const results = new ResultsCard(overlay);
  const training = new Training(overlay);
  const tags = new Tags(overlay);
  const news = new NewsBanner(overlay);
  let last: RaceBoard | null = null;
  let panelsAt = Number.NEGATIVE_INFINITY;

  const steps = {
    strip: (board: RaceBoard | null) => showStrip(overlay, board),
    leaderboard: (board: RaceBoard | null, now: number) => leaderboard.show(board, now),
    start: (board: RaceBoard | null) => showStartPanel(overlay, board),
    mark: (board: RaceBoard | null) => showMarkPanel(overlay, board),
    training: (board: RaceBoard | null) => training.show(board),
    results: (board: RaceBoard | null, now: number) => results.show(board, now),
  };

  function takeBoard(board: RaceBoard): void {
    const before = last;
    last = board;
    news.take(before, board);
    if (before?.t_ms && board.t_ms && board.t_ms < before.t_ms - SEEK_BACK) {
      overlay.banners.clear();
      results.isPutAway = false;
    }
  }

  function tick(): void {
    asked = requestAnimationFrame(tick);
    const now = performance.now();
    const board = tvs.board() ?? null;
    if (board && board !== last) overlay.guard('news', () => takeBoard(board));
    if (now - panelsAt > PANELS_EVERY) {
      panelsAt = now;
      for (const [name, step] of Object.entries(steps)) overlay.guard(name, () => step(board, now));
    }
    overlay.guard('picture', () => {
      news.show(now);
      showShotName(overlay, tags.show(board, now));
    });
  }

  // No click comes where a row was written anew between the press and the release.
  let pressed = '';
  const boatAt = ({ target }: Event) =>
    (target as Element).closest<HTMLElement>('.bc-row[data-id]')?.dataset.id ?? '';
  root.addEventListener('pointerdown', (event) => {
    pressed = boatAt(event);
  });
  root.addEventListener('pointerup', (event) => {
    if (pressed && pressed === boatAt(event)) tvs.onPickBoat?.(pressed);
  });
  let asked = requestAnimationFrame(tick);
  return {
    attach: (cast) => {
      overlay.cast = cast ?? null;
      // From now on after the picture's own frame: names stand where that has drawn the boats.
      cancelAnimationFrame(asked);
      asked = requestAnimationFrame(tick);
    },
    dismissResults: () => {
      results.isPutAway = !results.isPutAway;
    },
    rowIds: () => leaderboard.ids,
  };
}
