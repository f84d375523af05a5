/** All that the service keeps of what people write. */
export interface State {
  /** Signs all that the service gives away and must be able to trust again: challenges, device marks, tickets, addresses. */
  secret: string;
  /** By the hash of a sign-in token. */
  tokens: Record<string, { user_id: string; until_ms: number }>;
  /** Hashes of the access codes that have been used. */
  used_codes: string[];
  /** By user. */
  profiles: Record<string, { share_email_on_replays: boolean }>;
  /** By session. */
  edits: Record<string, Edits>;
  merges: Merge[];
  /** By id. */
  share_links: Record<string, ShareLink>;
  /** Suggested by players of the game, newest last. */
  places: SuggestedPlace[];
  /** By player: the choices and best times that follow them from device to device. */
  games: Record<string, SavedGame>;
  /** Videos on their way here, by id. */
  uploads: Record<string, Upload>;
  /** When the recording that is on the water now was first put there. */
  live_since_ms: number;
}

export interface Edits {
  boats: Record<string, BoatEdit>;
  sail_end_ms: number | null;
  sail_start_ms: number | null;
  wind: ManualWind[];
  /** The wind lists before each change, newest last. */
  wind_before: ManualWind[][];
  /** Folded away in the lists. */
  hidden: boolean;
  stopped_ms: number | null;
  deleted_ms: number | null;
  /** Whoever comes by a share link sees the sailors' own names. */
  reveal_names: boolean;
  race_public: boolean;
  /** Uploaded clips, and those of the recording that editors have changed; by id. */
  clips: Record<string, Clip>;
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

/** One session folded into another. Undone, it stays here: the tracks moved until then stay where they are. */
interface Merge {
  source: string;
  into: string;
  at_ms: number;
  by: string;
  undone_ms: number | null;
}

/** A video of the session. */
export interface Clip {
  /** As it was uploaded. */
  name: string;
  /** In the recording's folder of clips, or in the one of uploaded ones. */
  file: string;
  isRecorded: boolean;
  poster: string | null;
  boat: string;
  /** When it began; null until somebody says so. */
  t0_ms: number | null;
  dur_s: number;
  hfov_deg: number;
  w: number;
  h: number;
  has_audio: boolean;
  /** Seconds of the clip. */
  whistles: number[];
  /** What keeps it from being shown, or from its place in time. */
  error: string;
  /** Nothing can be made of the file. */
  failed: boolean;
  /** When work on it began, and how long that takes. */
  work: { from_ms: number; waits_ms: number; takes_ms: number } | null;
  /** When the removal of its sound began. */
  silenced_ms: number | null;
  hidden: boolean;
  deleted_ms: number | null;
  /** Its place before the last change. */
  before: { boat: string; t0_ms: number | null } | null;
}

export interface Upload {
  session: string;
  name: string;
  bytes: number;
  last_modified_ms: number | null;
  /** UTC minus the camera's local time. */
  tz_offset_min: number;
  boat: string;
  declared_ms: number;
  /** What has arrived, as [from, to) in order. */
  have: [number, number][];
}

export interface ShareLink {
  session_id: string;
  /** Of the link's token only this hash is kept: whoever reads the store can't open the session with it. */
  token_hash: string;
  created_ms: number;
  /** The user who made it. */
  by: string;
  revoked_ms: number | null;
}

/** Only the game knows what is in it, and merges the saves of a player's devices. */
export interface SavedGame {
  v: number;
  prefs: object;
  ghosts: object;
  survey?: unknown;
}

/** A place to sail that the game lacks. */
export interface SuggestedPlace {
  by: string;
  at_ms: number;
  name: string;
  type: string;
  /** The country's two letters. */
  cc: string;
  /** Whether the player sails there, and has a club there, if said. */
  sail?: boolean;
  club?: boolean;
}

const noEdits: Edits = {
  boats: {},
  sail_end_ms: null,
  sail_start_ms: null,
  wind: [],
  wind_before: [],
  hidden: false,
  stopped_ms: null,
  deleted_ms: null,
  reveal_names: false,
  race_public: false,
  clips: {},
};

/** What is written on a session; the record is a fresh one, fit to be changed and kept. */
export function editsOf(state: Readonly<State>, key: string): Edits {
  return structuredClone({ ...noEdits, ...state.edits[key] });
}
