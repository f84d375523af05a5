import { isOnWater, type SessionRow } from '../rows';

/** What can be done to a session: hidden or shown in the lists, merged into the one on show, the one on show merged into
 *  it, stopped, deleted. */
export type Offer = 'hide' | 'unhide' | 'merge' | 'into' | 'stop' | 'delete';

interface Circumstances {
  /** It is the session on show. */
  isShown: boolean;
  /** The session on show is on the water. */
  isLive: boolean;
  canMerge: boolean;
}

/** In the order of their buttons. A session is stopped before it can be deleted. */
export function offersFor(
  row: Pick<SessionRow, 'status' | 'hidden'>,
  { isShown, isLive, canMerge }: Circumstances,
): Offer[] {
  const end = isOnWater(row) || (isShown && isLive) ? 'stop' : 'delete';
  if (isShown) return [end];
  return [row.hidden ? 'unhide' : 'hide', ...(canMerge ? (['merge', 'into'] as const) : []), end];
}
