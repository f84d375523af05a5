/*
 * Draws the menu's section for racing others and keeps it true to what the relay answers. `look`
 * asks how open it is and shows either the buttons or a note with the reason. While the relay is
 * full it asks again after a pause, and this ends once the note is off the page.
 */
import { make } from '#base/elements';
import { t } from '#texts/strings';
import { chipBtn } from '../chrome/chips';
import { gridEl, hintLine, opt, section } from '../chrome/choices';
import type { Game } from '../game';
import { relayOffline } from '../relay/hello';
import { forgetProbe } from '../relay/probe';
import { withRooms } from './open';
import { howOpen } from './quay';

const RETRY_MS = 20_000;

/** The menu's ways to other players; only there while they lead somewhere. */
export function roomsSection(card: HTMLElement, game: Game): void {
  section(card, t('liveTitle'));
  const part = make('div', { className: 'others' });
  card.append(part);
  const grid = gridEl(part);
  const buttons = [
    opt(t('liveFriends'), t('liveFriendsHint'), false, () => void withRooms(game, (rooms) => rooms.choose())),
    opt(t('liveQuick'), t('liveQuickHint'), false, () => void withRooms(game, (rooms) => rooms.quickMatch())),
  ];
  // Nobody can press them before the first answer has come.
  for (const button of buttons) button.disabled = true;
  grid.append(...buttons);
  const note = make('div');
  part.append(note);
  say(t('liveChecking'));
  void look();

  async function look(): Promise<void> {
    const openness = await howOpen(game);
    // The menu may have been closed or redrawn during the wait.
    if (!note.isConnected) return;
    const isOpen = openness === 'open';
    for (const button of buttons) button.disabled = !isOpen;
    grid.hidden = !isOpen;
    note.hidden = isOpen;
    if (isOpen) return;
    const isFull = openness !== 'closed';
    say(
      t(
        isFull
          ? { full: 'liveFull', anonfull: 'liveAnonFull' }[openness]
          : relayOffline()
            ? 'liveOffline'
            : 'liveClosed',
      ),
    );
    note.className = isFull ? 'tip' : '';
    if (openness === 'anonfull') note.append(chipBtn(t('acctSignIn'), true, () => game.account?.open()));
    // The timer starts only after an answer, so two looks never overlap. A closed relay is not
    // asked again by this section.
    if (isFull) setTimeout(again, RETRY_MS);
  }

  function again(): void {
    if (!note.isConnected) return;
    forgetProbe();
    void look();
  }

  // Empties the note first, so a chip has to be added after this call.
  function say(text: string): void {
    note.replaceChildren();
    hintLine(note, text);
  }
}
