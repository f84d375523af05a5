/** All that the service keeps of what people write. */
export interface State {
  /** By the hash of a sign-in token. */
  tokens: Record<string, { user_id: string; until_ms: number }>;
  /** By session. */
  edits: Record<string, Edits>;
  /** When the recording that is on the water now was first put there. */
  live_since_ms: number | null;
}

export interface Edits {
  boats: Record<string, BoatEdit>;
  sail_end_ms: number | null;
  sail_start_ms: number | null;
  wind: ManualWind[];
  /** The wind lists before each change, newest last. */
  wind_before: ManualWind[][];
}

export interface BoatEdit {
  display_name?: string;
  role?: string;
  boat_type?: string | null;
  hidden?: boolean;
  sail_end_ms?: number | null;
  sail_start_ms?: number | null;
}

/** A wind (from) or a current (toward) set by hand, in force from a moment; null holds from the beginning. */
export interface ManualWind {
  from_ms: number | null;
  twd?: number;
  mps?: number;
  cur_dir?: number;
  cur_mps?: number;
}

export const emptyState: State = { tokens: {}, edits: {}, live_since_ms: null };

export const noEdits: Edits = {
  boats: {},
  sail_end_ms: null,
  sail_start_ms: null,
  wind: [],
  wind_before: [],
};
