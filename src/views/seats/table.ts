import { t } from '#texts/lang';

export type SeatId = 'helm' | 'bow' | 'mast' | 'chase' | 'orbit';

export interface Seat {
  readonly id: SeatId;
  readonly icon: string;
  /** In the page's language as of now. */
  readonly label: string;
}

/** Where a boat can be watched from, in the order of the keys 1 to 5. */
export const SEATS: readonly Seat[] = [
  seat('helm', '⛵', () => t('Helm')),
  seat('bow', '▲', () => t('Bow')),
  seat('mast', '⚑', () => t('Mast')),
  seat('chase', '◎', () => t('Chase')),
  seat('orbit', '⟳', () => t('Orbit')),
];

export interface Ride {
  /** The shares of the hull's roll and pitch that the view takes part in. */
  roll: number;
  pitch: number;
  /** How the view is tilted, radians; negative is below the horizon. */
  down: number;
  /** Vertical, degrees. */
  fov: number;
  /** Metres. */
  near: number;
}

/** The seats aboard. */
export const RIDE: Readonly<Partial<Record<SeatId, Ride>>> = {
  helm: { roll: 0.4, pitch: 0.6, down: -0.07, fov: 68, near: 0.1 },
  bow: { roll: 0.55, pitch: 0.8, down: -0.1, fov: 66, near: 0.1 },
  mast: { roll: 1, pitch: 1, down: -0.21, fov: 82, near: 0.03 },
};

/** The lens of the seats beside the boat. */
export const OUTSIDE = { fov: 60, near: 0.1 };

function seat(id: SeatId, icon: string, label: () => string): Seat {
  return {
    id,
    icon,
    get label() {
      return label();
    },
  };
}
