import { readStored } from '#base/storage';
import { apiBase } from '#session/api';
import { jsonOf, type RequestHeaders, request } from '#session/request';
import { COACH_PATH } from '../links';
import { couldNotLoad, type EarlyEnd, noConnection } from './earlyend';
import { type HomePick, pickHome, type Resume, type SessionRow } from './homepick';

const DEFAULT_CLUB = 'BRISVANE';
/** Links in e-mails that the coach page answers. */
const COACH_ONLY = ['claim', 'reset', 'verify'];

/** Whether the page stands at the site's root; the query's `home` can force or forbid it. */
export function isHome(path: string, home: string | null): boolean {
  if (home === '1' || home === '0') return home === '1';
  return path !== '/3dnew' && !path.startsWith('/3dnew/');
}

/** Where to go with a link that belongs to the coach page; null when it is ours. `query` begins with its "?". */
export function coachOnlyRedirect(query: string): string | null {
  const keys = new URLSearchParams(query);
  return COACH_ONLY.some((key) => keys.has(key)) ? COACH_PATH + query : null;
}

/** The session that opens when the address names none. */
export async function homeSession(): Promise<(HomePick & { signedIn: boolean }) | null> {
  const token = readStored('brisvane.utok') ?? '';
  const user = token ? (await read<User>('/auth/whoami', token)).answer : null;
  const uid = user?.user_id ?? null;
  const club = user?.club_code || readStored('brisvane.club') || DEFAULT_CLUB;

  // A club's live session is for its members.
  const [live, mine, list] = await Promise.all([
    uid ? read<Rows>(`/club/${encodeURIComponent(club)}/live`) : null,
    uid ? read<Rows>('/sessions?limit=20&mine=1', token) : null,
    read<Rows>('/sessions?limit=20', user ? token : ''),
  ]);
  const pick = pickHome({
    live: rowsOf(live),
    resume: lastWatched(),
    uid,
    mine: rowsOf(mine),
    list: rowsOf(list),
  });
  if (!pick && list.trouble) throw list.trouble;
  return pick && { ...pick, signedIn: uid !== null };
}

interface User {
  user_id?: string;
  club_code?: string;
}

interface Rows {
  sessions?: SessionRow[];
}

interface Read<Answer> {
  answer: Answer | null;
  trouble?: EarlyEnd;
}

async function read<Answer>(path: string, token = ''): Promise<Read<Answer>> {
  const headers: RequestHeaders = token ? { Authorization: `Bearer ${token}` } : {};
  const body = await request(`${apiBase()}/v1${path}`, jsonOf<Answer>, { headers }).catch(() => undefined);
  if (body === undefined) return { answer: null, trouble: noConnection() };
  return body ? { answer: body } : { answer: null, trouble: couldNotLoad() };
}

function rowsOf(read: Read<Rows> | null): SessionRow[] {
  const rows = read?.answer?.sessions;
  return Array.isArray(rows) ? rows.filter((row) => row && typeof row === 'object') : [];
}

function lastWatched(): Resume | null {
  try {
    return JSON.parse(readStored('brisvane.resume') ?? 'null');
  } catch {
    return null;
  }
}
