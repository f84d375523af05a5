import type { Component } from '../component';
import type { Game } from '../game';
import { Survey } from './survey';

declare module '../game' {
  interface Game {
    survey?: Survey;
  }
}

/** The player reads the results first. */
const ASK_AFTER_MS = 1500;

/** Offers the survey at the results of a race. */
export function makeSurvey(game: Game): Component | undefined {
  if (!game.vstats) return;
  const survey = new Survey(game.vstats, game.account);
  survey.restore(game.account?.survey);
  game.survey = survey;
  /** Since when the results can be read; null while they can't. */
  let shownAt: number | null = null;
  return {
    raceLeft: () => survey.putAway(),
    tick(_, { now }) {
      if (game.sheets.open !== 'results' || game.voyage?.kind === 'recorded') {
        shownAt = null;
        return;
      }
      shownAt ??= now;
      if (now - shownAt < ASK_AFTER_MS) return;
      shownAt = Number.POSITIVE_INFINITY;
      survey.maybe();
    },
  };
}
