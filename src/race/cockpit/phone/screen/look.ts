/** The screen is laid out in dp of a phone this wide. */
export const DP_W = 412;
/** Rows at both ends that belong to the phone itself. */
export const SAFE_TOP = 28;
export const SAFE_BOT = 20;
/** From the screen's sides. */
export const MARGIN = 14;
export const RADIUS = 8;

/** Colours for a screen that is read against the sun: no grey that would drown in it. */
export const INK = {
  bg: '#000000',
  label: '#C8C8C2',
  white: '#FFFFFF',
  unit: '#C8C8C2',
  ink: '#EDEDE6',
  /** On a fill of `ink`. */
  sea: '#0E0F10',
  card: '#17181A',
  gold: '#FF8A4C',
  onGold: '#0E0F10',
  alarm: '#B3261E',
  lift: '#54D6A0',
  mut: '#B5B5AE',
  outline: '#8A8A85',
  decoration: '#D8D8D8',
} as const;

const MONO = '"Roboto Mono", "Droid Sans Mono", "DejaVu Sans Mono", ui-monospace, Menlo, Consolas, monospace';
const SANS = 'Inter, Roboto, system-ui, sans-serif';

export interface Font {
  /** dp. */
  size: number;
  weight: number;
  face: string;
}

export function mono(size: number, weight = 400): Font {
  return { size, weight, face: MONO };
}

export function sans(size: number, weight = 400): Font {
  return { size, weight, face: SANS };
}

/** Half the height of a capital letter or digit, a share of its size. */
const HALF_LETTER = 0.365;

/** The line to write on so that the letters' middle is at a height. */
export function lineAround(middle: number, { size }: Pick<Font, 'size'>): number {
  return middle + HALF_LETTER * size;
}
