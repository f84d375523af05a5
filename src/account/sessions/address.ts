import { pagePath } from '#base/pagepath';

/** What belongs to the visit, not to the session on show. */
const KEPT = ['api', 'app', 'buildings', 'home'];
/** What belongs to the session that the address names. */
const OF_SESSION = ['share', 'at', 't', 't0', 't1', 'boat', 'in', 'hide', 'live'];

/** Opens another session on this very page, as a fresh visit; `boat` is the one to follow there. */
export function sessionUrl(session: string, boat = ''): string {
  const asked = new URLSearchParams(location.search);
  if (new URLSearchParams(location.hash.slice(1)).get('app') === '1') asked.set('app', '1');
  const next = new URLSearchParams();
  for (const key of KEPT) if (asked.has(key)) next.set(key, asked.get(key)!);
  next.set('session', session);
  if (boat) next.set('boat', boat);
  return pageWith(next);
}

/** Opens another session in place of one that the viewer may not see. */
export function insteadUrl(session: string): string {
  const next = new URLSearchParams(location.search);
  for (const key of OF_SESSION) next.delete(key);
  next.set('session', session);
  return pageWith(next);
}

/** Names the page's own path: by its `<base>`, a mere "?…" would lead to the replay's folder from anywhere. */
function pageWith(query: URLSearchParams): string {
  return `${pagePath()}?${query}`;
}
