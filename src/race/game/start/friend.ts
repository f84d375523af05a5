import { decode } from '#race/sim/ghost';
import type { Ghost } from '#race/sim/types';
import { formatWind, parseWind } from '#race/sim/wind';
import type { GamePrefs } from '../prefs';

/** The ghost that a friend's link brought, with the friend's race laid over the player's choices. Null without one, or
 *  when the link is broken. */
export function readFriend(hash: string, prefs: GamePrefs): Ghost | null {
  const keys = new URLSearchParams(hash.replace(/^#/, ''));
  const code = keys.get('g');
  if (code === null) return null;
  try {
    const friend = decode(code);
    friend.wind = formatWind(parseWind(keys.get('w')));
    if (friend.venue) prefs.venue = friend.venue;
    prefs.cls = friend.cls as GamePrefs['cls'];
    prefs.mode = friend.wind ? 'custom' : 'daily';
    if (friend.wind) prefs.wind = friend.wind;
    prefs.len = friend.laps === 0 ? 'quick' : 'full';
    if (friend.laps) prefs.laps = friend.laps === 2 ? 2 : 1;
    return friend;
  } catch (error) {
    console.warn('ghost link', error);
    return null;
  }
}
