import { make } from '#base/elements';
import { t } from '#texts/strings';
import { chipBtn } from '../chrome/chips';
import { hintLine } from '../chrome/choices';
import type { Game } from '../game';
import type { Openness } from '../relayline/probe';

export type Refusal = Exclude<Openness, 'open'>;

const TEXTS = { closed: 'liveClosed', offline: 'liveOffline', full: 'liveFull', anonfull: 'liveAnonFull' };

export function refusalText(why: Refusal): string {
  return t(TEXTS[why]);
}

/** Why the relay lets the player into no room now; where only guests are refused, it tells them to sign in. */
export function drawRefusal(place: HTMLElement, why: Refusal, game: Game): void {
  const text = refusalText(why);
  if (why === 'closed' || why === 'offline') {
    hintLine(place, text);
    return;
  }
  const tip = make('div', { className: 'tip' }, make('p', { textContent: text }));
  if (why === 'anonfull') tip.append(chipBtn(t('acctSignIn'), true, () => game.account?.open()));
  place.append(tip);
}
