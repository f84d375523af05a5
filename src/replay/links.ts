/** Addresses of the site's other pages, from the session and moment on show. */

export const COACH_PATH = '/v1/';
const TV_PATH = '/tv.html';
const DEBRIEF_PATH = '/debrief';

export function debriefUrl(session: string): string {
  return address(DEBRIEF_PATH, { session });
}

/** A live session opens live on the big screen, so it takes no moment along. */
export function tvUrl(session: string, t: number, isLive: boolean): string {
  return address(TV_PATH, { session, t: isLive ? '' : moment(t) });
}

export function coachToolsUrl(session: string, t: number, boat: string): string {
  return address(COACH_PATH, { session, at: moment(t), boat });
}

/** The game among these boats, from this moment. The address is taken from the replay's folder. */
export function gameUrl(session: string, t: number, isApp: boolean): string {
  return address('../race/', { session, at: moment(t), app: isApp ? '1' : '' });
}

function moment(t: number): string {
  return String(Math.round(t));
}

/** Empty values are left out. */
function address(path: string, values: Record<string, string>): string {
  const query = new URLSearchParams(Object.entries(values).filter(([, value]) => value));
  return `${path}?${query}`;
}
