import type { Race } from '#race/sim/race';
import type { LabelledGhost, World, WorldVenue } from '#race/world/world';
import type { VenueEntry } from '#world/venue/files';
import type { Frame } from './component';

/** For the results: what stands in place of the race's own word, and what is told besides. */
export interface Verdict {
  time?: string;
  place?: string;
  lines: HTMLElement[];
}

/** One thing to sail, made before its venue is loaded: a race as the player chose it, a live room's, or one among the
 *  boats of a recorded session. */
export interface Voyage {
  readonly kind: 'solo' | 'room' | 'recorded';
  readonly venue: VenueEntry;
  /** Lights the place, once it is built. */
  shine(world: World): void;
  /** Fails with `NoCourse` where none can be laid, or with any other error. */
  makeRace(venue: WorldVenue): Race | Promise<Race>;
  ghosts?(race: Race): LabelledGhost[];
  /** Takes the race on by one frame in place of the game's own clock, also while the player has the pause sheet open. */
  sail?(race: Race, frame: Frame): void;
  /** What the pause sheet offers beside going on, in place of starting again and leaving. */
  pauseChips?(): HTMLElement[];
  /** What the clock shows; null for the race's own. */
  clock?(race: Race): [main: string, sub: string] | null;
  /** Nobody can tell any more how the player lies among the others. */
  readonly isCutOff?: boolean;
  /** What others than the race itself say of its end. */
  verdict?(): Verdict;
  /** Ends the results, in place of the ways to race again. */
  drawEnd?(card: HTMLElement): void;
  /** What wind it is, where the race's own parameters do not tell. */
  readonly windText?: string;
  /** Told to the player once the race stands: what could not be had as it was asked for. */
  readonly note?: string;
  /** What "again" sails; without it the player's choices make the next race. */
  again?(): Voyage;
}
