/** What players are known by beside their number; only the index crosses the network. */
export const COLOURS = [
  '#ff5b2e',
  '#2e86de',
  '#ffd23f',
  '#29bf12',
  '#a259ff',
  '#e4572e',
  '#17becf',
  '#1b2a3a',
  '#ff6fb5',
  '#f3a712',
  '#00a676',
  '#c0392b',
] as const;

/** The first colour stands in for one that is not among them. */
export function colourIndex(colour: string): number {
  return Math.max(0, (COLOURS as readonly string[]).indexOf(colour.toLowerCase()));
}
