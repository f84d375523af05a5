import { COLOURS } from '../relayline/colours';

/** The colours to pick from for the player's boat. */
export const HULLS = [
  '#ffffff',
  '#e8edf0',
  '#ffd23f',
  '#ff5b2e',
  '#2e86de',
  '#1b2a3a',
  '#29bf12',
  '#ff6fb5',
] as const;

/** Colours that live rooms know, too. */
export const ACCENTS = COLOURS.slice(0, 8);
