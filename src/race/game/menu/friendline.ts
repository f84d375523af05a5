import { make } from '#base/elements';
import type { Ghost } from '#race/sim/types';
import { t } from '#texts/strings';
import { fmtTime } from '../format';
import type { Game } from '../game';
import { windFor } from '../start/nextrace';

const LONGEST_RACE_S = 2 * 3600;

/** What became of the friend's link that the page was opened with. */
export function friendLine(card: HTMLElement, game: Game): void {
  const hasLink = new URLSearchParams(location.hash.slice(1)).has('g');
  if (!hasLink) return;
  const { friend } = game;
  if (!friend || !canSail(game, friend)) {
    card.append(make('p', { className: 'friend broken', textContent: t('friendGhostBroken') }));
  } else if (meetsFriend(game)) {
    const time = friend.finish ? ` · ${fmtTime(friend.finish)}` : '';
    card.append(make('p', { className: 'friend', textContent: t('friendGhostLoaded') + time }));
  }
}

/** Whether the race that the player has chosen is the friend's. */
export function meetsFriend({ friend, prefs }: Game): boolean {
  return (
    friend !== null &&
    friend.venue === prefs.venue &&
    friend.cls === prefs.cls &&
    (friend.wind ?? null) === windFor(prefs)
  );
}

/** Whether the game has the friend's race: the link may come from anywhere. */
function canSail({ venues }: Game, { x, finish, venue, cls }: Ghost): boolean {
  const isTrack = x.length > 0 && (finish ?? 0) < LONGEST_RACE_S;
  // While the places are still on their way, the link gets the benefit of the doubt.
  const isPlace = !venues.rows.length || venues.find(venue) !== undefined;
  return isTrack && isPlace && venues.fitsAt(venue, cls as never);
}
