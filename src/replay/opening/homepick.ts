/** What the front door opens. */
export interface HomePick {
  id: string;
  at: number | null;
  live: boolean;
}

/** A session as the service lists it. */
export interface SessionRow {
  id?: string;
  idle?: boolean;
  boats?: number;
  status?: string;
  merged_into?: string | null;
  deleted_at?: string | null;
}

/** The replay that this browser was last watching. */
export interface Resume {
  sid?: string;
  at?: number;
  /** Whose it was. */
  uid?: string | null;
}

export interface HomeChoices {
  live?: readonly SessionRow[];
  resume?: Resume | null;
  uid?: string | null;
  mine?: readonly SessionRow[];
  list?: readonly SessionRow[];
}

/** A session on the water, else the one last watched, else the newest finished one: the viewer's own first. */
export function pickHome({ live = [], resume, uid, mine = [], list = [] }: HomeChoices): HomePick | null {
  const sailing = live.find((row) => row.id && !row.idle);
  if (sailing) return { id: sailing.id!, at: null, live: true };
  if (resume?.sid && resume.at! > 0 && (resume.uid ?? null) === (uid ?? null)) {
    return { id: resume.sid, at: resume.at!, live: false };
  }
  const finished = mine.find(isFinished) ?? list.find(isFinished);
  return finished ? { id: finished.id!, at: null, live: false } : null;
}

function isFinished({ id, boats, status, merged_into, deleted_at }: SessionRow): boolean {
  const isRunning = status === 'active' || status === 'paused';
  return !!id && !!boats && !isRunning && !merged_into && !deleted_at;
}
