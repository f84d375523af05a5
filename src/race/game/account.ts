import type { SurveyState } from './survey/rules';

/** The player's account, as far as other parts of the game need it. */
export interface Account {
  /** The relay knows the player. */
  readonly signed: boolean;
  /** What signed requests carry. */
  readonly token: string;
  /** Opens the sign-in sheet. */
  open(): void;
  /** Calls whenever somebody signs in or out. */
  onChange(hook: () => void): void;
  /** Keeps the survey's counters with the player's saved game. */
  setSurvey(state: SurveyState): void;
}

declare module './game' {
  interface Game {
    /** None where the game is played without accounts. */
    account?: Account;
  }
}
