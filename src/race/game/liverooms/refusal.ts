import { make } from '#base/elements';
import { t } from '#texts/strings';
import { chipBtn } from '../chrome/chips';
import { hintLine } from '../chrome/choices';
import type { Game } from '../game';
import { relayOffline } from '../relayline/hello';
import type { Openness } from '../relayline/probe';

/** Why the relay lets the player into no room now; where only guests are refused, it tells them to sign in. */
export function drawRefusal(place: HTMLElement, why: Exclude<Openness, 'open'>, game: Game): void {
  if (why === 'closed') {
    hintLine(place, t(relayOffline() ? 'liveOffline' : 'liveClosed'));
    return;
  }
  const text = t(why === 'full' ? 'liveFull' : 'liveAnonFull');
  const tip = make('div', { className: 'tip' }, make('p', { textContent: text }));
  if (why === 'anonfull') tip.append(chipBtn(t('acctSignIn'), true, () => game.account?.open()));
  place.append(tip);
}
