import { finiteNumber } from '#base/numbers';
import { readStored, removeStored, writeStored } from '#base/storage';
import { recordsIn, textOf } from '../answers';

/** The site's other pages read it too. */
const RECENT_KEY = 've3d.recent';
const RECENT_MAX = 20;
/** What this browser was last watching: the site's front page goes on with it. */
const RESUME_KEY = 'brisvane.resume';

/** A session that was opened on this device. Times are epoch ms. */
export interface RecentSession {
  id: string;
  /** Empty when it has none. */
  name: string;
  start: number | null;
  opened: number;
}

/** Newest first. */
export function readRecent(): RecentSession[] {
  try {
    return recordsIn(JSON.parse(readStored(RECENT_KEY) ?? ''))
      .filter(({ id }) => id && typeof id === 'string')
      .map(({ id, name, start, opened }) => ({
        id: id as string,
        name: textOf(name),
        start: finiteNumber(start),
        opened: finiteNumber(opened) ?? 0,
      }));
  } catch {
    return [];
  }
}

export function rememberSession({ name, start }: { name: string; start: number }, id: string): void {
  const others = readRecent().filter((one) => one.id !== id);
  const recent: RecentSession[] = [{ id, name, start: start || null, opened: Date.now() }, ...others];
  writeStored(RECENT_KEY, JSON.stringify(recent.slice(0, RECENT_MAX)));
}

/** A deleted session opens no more: nothing shall lead there. */
export function forgetSession(id: string): void {
  writeStored(RECENT_KEY, JSON.stringify(readRecent().filter((one) => one.id !== id)));
  if (readStored(RESUME_KEY)?.includes(JSON.stringify(id))) removeStored(RESUME_KEY);
}
