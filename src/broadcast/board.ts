/** The race as the service works it out, moment by moment. The TV page reads it and hands the newest one on; any field
 *  may be missing. Times are epoch ms, distances metres, angles degrees clockwise from north. */
export interface RaceBoard {
  phase?: Phase;
  /** The moment it describes. */
  t_ms?: number;
  /** 0 while it isn't set. */
  gun_ms?: number;
  /** Some boat has finished, and none is racing any more. */
  all_finished?: boolean;
  /** The results are final. */
  confirmed?: boolean;
  /** Where the wind comes from; goes before that of `wind`. */
  twd?: number | null;
  wind?: { twd?: number | null; mps?: number | null } | null;
  session?: { name?: string };
  race?: { state?: string; start_at_ms?: number };
  lines?: { start?: BoardLine | null; finish?: BoardLine | null; finish_same?: boolean };
  /** `entries` are the course's points in sailing order: a boat on leg n comes from the n-th. */
  course?: { marks?: readonly BoardMark[]; entries?: readonly { id: string }[] };
  /** The competitors in ranking order. */
  boats?: readonly BoardRow[];
  /** Phones on the water that are never ranked. */
  others?: readonly BoardOther[];
  finish?: { crossings?: readonly { t_ms: number }[]; approach?: readonly unknown[] };
  ladder?: StartLadder | null;
  /** Ids of the boats judged over the line at the gun. */
  start?: { ocs?: readonly string[] };
  events?: readonly RaceEvent[];
}

type Phase = 'idle' | 'prestart' | 'start' | 'racing' | 'finished';

/** End a of a start line is the pin, end b the committee's. */
export interface BoardLine {
  aLat: number;
  aLon: number;
  bLat: number;
  bLon: number;
}

export interface BoardMark {
  id: string;
  name: string;
  /** None: nobody knows where it lies. */
  lat?: number | null;
  lon?: number | null;
}

export interface BoardRow {
  boat_id: string;
  name: string;
  /** From 1; to be read while it races or once it has finished. */
  rank?: number;
  /** `racing`, `finished`, `not_started`, `prestart`; any other word: it stopped racing. */
  status: string;
  /** The leg sailed now, from 1. */
  leg?: number;
  legs?: number;
  /** The id `finish` stands for the finish line. */
  next?: { id: string; name: string } | null;
  dist_next_m?: number | null;
  /** Along the course. */
  progress_m?: number | null;
  /** Behind the leader, as the service measures it. */
  gap_m?: number | null;
  /** Behind the winner at the finish. */
  gap_s?: number | null;
  sog_kn?: number | null;
  /** Over the line at the gun, and whether it came back. */
  ocs?: boolean;
  ocs_cleared?: boolean;
  finish?: { t_ms: number; elapsed_s: number } | null;
  /** One per mark rounded; a missing lap is the first. */
  splits?: readonly { mark: string; lap?: number; t_ms: number }[];
}

export interface BoardOther {
  boat_id: string;
  name?: string;
  role?: string;
  lat?: number | null;
  lon?: number | null;
}

/** How the boats lie to the start line. */
export interface StartLadder {
  gun_ms: number;
  rows?: readonly LadderRow[];
}

export interface LadderRow {
  boat_id: string;
  name: string;
  /** To the line; negative once over it. */
  dist_m: number;
  over?: boolean;
  on_line?: boolean;
  sog_kn?: number | null;
}

/** By kind: `ocs` has `boats`, `finish` a name and a place, `best_start` a name, `round_first` a mark and a name. */
export interface RaceEvent {
  kind: string;
  t_ms: number;
  boat?: string;
  boats?: readonly string[];
  name?: string;
  place?: number;
  mark?: string;
  mark_name?: string;
  lap?: number;
}
