/** What the TV can show. */
export type ShotKind =
  'WIDE' | 'START' | 'FINISH' | 'LEADER' | 'MARK' | 'DUEL' | 'FASTEST' | 'TACK' | 'ONBOARD' | 'FOLLOW';

export interface Shot {
  kind: ShotKind;
  /** The boats it is about; none for the whole course or a place. */
  ids: readonly string[];
  score?: number;
  /** It must be seen: it cuts into any other shot, and stays while it is so. */
  forced?: boolean;
  /** Epoch ms before which it shouldn't end. */
  until?: number;
}

export interface Candidate extends Shot {
  score: number;
}

/** The moment as the director sees it; metres, x east and y north. */
export interface DirectorState {
  /** The session's clock, epoch ms. */
  t: number;
  /** How many times as fast as the viewer's it runs; 1 unless given. */
  pace?: number;
  /** A session without a race. */
  training: boolean;
  phase?: string | null;
  gunMs: number | null;
  boats: readonly DirectedBoat[];
  /** The leader's; the finish line's middle on the last leg. */
  nextMark: (FlatPoint & { isFinish?: boolean }) | null;
  /** A boat comes to the finish line. */
  finishNear: boolean;
  /** The latest crossing. */
  finishCrossedAt: number | null;
  /** About to begin, or just begun. */
  tacks: readonly TackWindow[];
  fastestId: string | null;
  leaderId: string | null;
  posOf?(id: string): FlatPoint | null;
}

export interface FlatPoint {
  x: number;
  y: number;
}

export interface DirectedBoat extends FlatPoint {
  id: string;
  /** m/s */
  sog: number | null;
  rank: number | null;
  status: string;
  /** It tacks, gybes or rounds a mark. */
  manoeuvre: boolean;
  /** Metres. */
  len: number;
}

export interface TackWindow {
  id: string;
  t0: number;
  t1: number;
}

export interface Decision {
  shot: Shot;
  /** The picture changes now; `ease`: the camera glides there. */
  changed: boolean;
  transition: 'cut' | 'ease' | null;
}
