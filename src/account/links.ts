/** Addresses of the site's pages around the accounts. Empty values are left out. */

export function coachPageUrl(session: string): string {
  return address('/v1/', { session });
}

export function clubVideosUrl(club: string, session: string): string {
  return address('../videos/', { club, from: session });
}

export const SAILORS_URL = '../sailors';

function address(path: string, values: Record<string, string>): string {
  const query = new URLSearchParams(Object.entries(values).filter(([, value]) => value)).toString();
  return query ? `${path}?${query}` : path;
}
