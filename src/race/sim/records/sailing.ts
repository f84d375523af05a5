/** The controls of one physics step; an absent field has the default given beside it. */
export interface StepInput {
  /** Helm −1…1, positive to starboard [0]. */
  rudder?: number;
  /** 0 in … 1 out [as it is]. */
  sheet?: number;
  /** −1 to leeward, 0 sitting in, 1 fully hiked [0]. */
  hike?: number;
  /** A crew that hikes leans out only as far as keeps the boat flat, `hike` being the most. */
  hikeToFlat?: boolean;
  spin?: boolean;
  autoTrim?: boolean;
  /** Hikes automatically, and sets the de-power unless `depower` is given. */
  autoHike?: boolean;
  autoBail?: boolean;
  autoBoard?: boolean;
  autoRight?: boolean;
  /** 0…1 [0, or automatic]. */
  depower?: number;
  /** The centreboard is wanted up. */
  board?: boolean;
  bail?: boolean;
  /** One scoop, in this step. */
  bailTap?: boolean;
  /** The righting effort on the board, held. */
  right?: boolean;
  /** One stroke of the righting, in this step. */
  rightTap?: boolean;
  /** One pump, in this step. */
  pump?: boolean;
  /** The flatten that ends a roll tack or gybe, in this step. */
  flatten?: boolean;
  /** Automatic hiking rolls the boat through its tacks and gybes. */
  rollAuto?: boolean;
  /** Back the sail. */
  back?: boolean;
  reef?: boolean;
  /** Share of the wind lost to dirty air, 0…0.4 [0], and how far it bends there, degrees [0]. */
  shadow?: number;
  shadowShift?: number;
  /** Added to the wanted sheet and hike [0]. */
  sheetBias?: number;
  hikeBias?: number;
  /** Factor on the target speed [1; 0 counts as absent]. */
  speedK?: number;
}

/** The player's held controls, written by the page and read by every step. */
export interface PlayerControls {
  rudder: number;
  sheet: number;
  hike: number;
  spin: boolean;
  depower: number;
  board: boolean;
  bail: boolean;
  right: boolean;
  reef: boolean;
}

/** A one-shot action of the player, taken by the next step. */
export type Pulse = 'pump' | 'flatten' | 'bail' | 'right';

export type TrimWord = 'good' | 'luff' | 'tight';
export type Crossing = 'tack' | 'gybe';

/** What the automatic sheet, hike and de-power chose. */
export interface AutoChoice {
  sheet: number;
  hike: number;
  depower: number;
  /** The sheet was eased past the best trim to keep the boat on its feet. */
  eased: boolean;
}

/** A roll tack or roll gybe under way. */
export interface RollRecord {
  /** Seconds since the crossing. */
  t: number;
  /** The crew held its side through the crossing. */
  held: boolean;
  /** `t` at which the sail filled on the new side. */
  fill: number | null;
  done: boolean;
}

/** What the last physics step reports, if anything. */
export type StepEvent =
  'tack' | 'gybe' | 'spinUp' | 'spinDown' | 'rollTack' | 'righted' | 'capsize' | 'broach' | 'aground';

/** One boat's physics, changed in place by every step. */
export interface BoatState {
  x: number;
  z: number;
  hdg: number;
  /** Speed along the heading, negative going astern. */
  v: number;
  /** Degrees per second, positive to starboard. */
  yawRate: number;
  rudder: number;
  rudPrev?: number;
  /** Seconds spent aground. */
  grounded: number;
  t: number;

  /** True wind at the boat, dirty air included. */
  twd: number;
  tws: number;
  /** Share of the wind lost to dirty air in this step. */
  shadow?: number;
  twa: number;
  awa: number;
  aws: number;

  auto: AutoChoice | null;
  sheet: number;
  depower: number;
  reef?: number;
  /** The crew is putting the reef in or shaking it out. */
  reefing?: boolean;
  /** The centreboard: 0 down … 1 up. */
  board: number;
  /** Degrees, positive out to starboard. */
  boom: number;
  boomSide: 1 | -1;
  /** Drive of the trim, 0…1. */
  eff: number;
  /** Degrees, positive too loose. */
  trimErr: number;
  trim: TrimWord;

  tacks: number;
  gybes: number;
  lastCross: number;
  lastKind?: Crossing;
  irons: boolean;
  backing?: boolean;

  /** Where the crew's body is: −1 to leeward, 0 sitting in, 1 fully hiked. */
  hike: number;
  /** `hike`, lagged by about 3 s. */
  hikeSlow?: number;
  /** A hike control held through a righting is ignored until it is released. */
  hikeLock?: boolean;
  stamina: number;
  bailing: boolean;
  /** The side the crew sits on: −1 port … +1 starboard. */
  crewSide: number;
  /** Seconds left of the recovery after a righting. */
  recover?: number;

  /** Degrees, positive with the starboard side down. */
  heel: number;
  /** Radians per second. */
  rollRate: number;
  /** Heel past what the class carries without weather helm, in units of its `bad`. */
  helm: number;
  /** Water in the boat, 0…1. */
  water: number;
  /** Seconds since the capsize; 0 upright. */
  capsized: number;
  /** Progress of the righting, 0…1. */
  rec: number;
  recPhase?: 'swim' | 'board' | null;

  spinWant: boolean;
  spinUp: number;
  /** Seconds left of the spinnaker's collapse after a gybe. */
  spinGybe: number;
  /** The spinnaker draws. */
  spin: boolean;
  /** Seconds left of a spinnaker trailing in the water; started by the race. */
  shrimp: number;
  /** Seconds left of a broach. */
  broach: number;

  roll: RollRecord | null;
  /** Quality of the last flatten, 0…1. */
  rollQ?: number;
  /** Share of the polar speed that the last flatten still has to add. */
  rollGain: number;
  /** The swell at the boat, −1…1. */
  wave?: number;
  /** Seconds left of the present surf. */
  surf: number;
  /** Speed that pumps still have to add. */
  kick: number;
  lastPump?: { t: number; starts: boolean };
  planing: boolean;

  event: StepEvent | null;

  /** Bow-up pitch of a boat posed from a recording, degrees; the step leaves it alone. */
  pitch?: number;
}
