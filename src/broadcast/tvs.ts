import type { BoardRow, RaceBoard } from './board';

/** What the TV page, which others may write, tells the broadcast. */
export interface TvPage {
  /** The session, and who reads it: a sign-in token, or nothing. */
  SID: string;
  UTOK: string;
  /** The session's clock, epoch ms. */
  now(): number;
  /** False: the session is live. */
  replay(): boolean;
  /** How many times as fast as life a replay runs; 1 where the page doesn't say. */
  pace?(): number;
  /** The same record until there is a newer one. */
  board(): RaceBoard | null | undefined;
  /** A session without a race. */
  training(): boolean;
  colorOfId(id: string): string | null | undefined;
  colorOf(boat: BoardRow | string): string;
  strip?: TvStrip;
  /** The session's bounds. */
  SB?(): { sail_start_ms?: number | null } | null | undefined;
  /** Where a boat is shown now, [longitude, latitude]. */
  disp(id: string): readonly [lon: number, lat: number] | null | undefined;
  /** m/s */
  sog(id: string): number | null | undefined;
  /** Degrees. */
  cog(id: string): number | null | undefined;
  heel(id: string): number | null | undefined;
  /** The 3D picture is what is seen now. */
  view3d(): boolean;
  /** Shows the results before the race is over. */
  forceResults(): boolean;
  /** A row of the leaderboard was tapped. */
  onPickBoat?(id: string): void;
  /** Set by the overlay: what its panels leave free of the picture, page px. */
  clear?(): ClearPicture;
}

/** Words for what the board doesn't say. */
export interface TvStrip {
  /** The event. */
  name?: string;
  /** The race's state. */
  L?: string;
  /** Flags, as markup. */
  F?: string;
  /** The clock's text and its class. */
  T?: string;
  C?: string;
}

export interface ClearPicture {
  x0: number;
  y0: number;
  x1: number;
  y1: number;
}
