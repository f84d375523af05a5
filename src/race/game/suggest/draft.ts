export const WATERS = ['lake', 'sea_bay', 'lagoon', 'river', 'reservoir'] as const;
type Water = (typeof WATERS)[number];

/** What the player has entered; kept while the menu is drawn again. */
export interface Draft {
  name: string;
  type: Water | '';
  /** Two capital letters. */
  cc: string;
  /** "I sail there"; null while not answered. */
  sail: boolean | null;
  /** "My club is there". */
  club: boolean | null;
  /** The status line. */
  msg: string;
  /** On its way. */
  busy: boolean;
}
