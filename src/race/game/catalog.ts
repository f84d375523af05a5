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

export const ACCENTS = [
  '#ff5b2e',
  '#2e86de',
  '#ffd23f',
  '#29bf12',
  '#a259ff',
  '#e4572e',
  '#17becf',
  '#1b2a3a',
] as const;
