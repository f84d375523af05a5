import type { ServerRow } from '#account/answers';
import { listQuery, parseDayToken } from '#account/sessions/query';
import { cleanList, type SessionGroups, type SessionRow } from '#account/sessions/rows';
import type { SignIn } from '#account/signin';
import { WORTH } from '#race/recorded/places';
import { apiBase } from '#session/api';
import { type RequestHeaders, request } from '#session/request';

/** Sessions on offer: those of the player's own or club, or for strangers those open to everybody. */
export interface SessionsFound extends Pick<SessionGroups, 'live' | 'past'> {
  /** The day that was asked for; null when it was none. */
  day: string | null;
  isSignedIn: boolean;
}

/** Who reads the list of all sessions; other users read that of their own. */
const STAFF = ['coach', 'admin'];

export async function findSessions(text: string, signIn?: SignIn): Promise<SessionsFound> {
  const user = (await signIn?.whoami()) ?? null;
  // By this the service knows the game, and withholds people's names from players who are not of the session's club.
  const headers: RequestHeaders = { 'X-Client': 'race' };
  if (user) headers['Authorization'] = `Bearer ${signIn!.token()}`;
  const path = user && !STAFF.includes(user.role) ? '/v1/my/sessions' : '/v1/sessions';
  const answer = await request(apiBase() + path + listQuery({ text }), readList, { headers });
  const { live, past } = cleanList(answer.sessions);
  // `cleanList` calls sessions without a name and code just "session": the same word on row after row tells nothing.
  const nameless = answer.sessions?.filter((row) => !row.name && !row.join_code).map(({ id }) => id);
  const fleets = (rows: SessionRow[]) =>
    rows.filter(isFleet).map((row) => (nameless?.includes(row.id) ? { ...row, name: '' } : row));
  return {
    live: fleets(live),
    past: fleets(past),
    day: parseDayToken(text),
    isSignedIn: user !== null,
  };
}

async function readList(answer: Response): Promise<{ sessions?: ServerRow[] }> {
  if (!answer.ok) throw new Error(`sessions: HTTP ${answer.status}`);
  return answer.json();
}

/** One whose boats were not counted may be a fleet. */
function isFleet({ boats }: SessionRow): boolean {
  return !boats || boats >= WORTH.sailors;
}
