/*
 * Draws the menu's section for racing others. `look` asks whether the relay would let the player
 * in, then shows either the buttons or the refusal, and the timer leads back to it through
 * `again`. Taking the note off the page ends the round.
 */
import { make } from '#base/elements';
import { t } from '#texts/strings';
import { gridEl, hintLine, opt, section } from '../chrome/choices';
import type { Game } from '../game';
import { forgetProbe } from '../relayline/probe';
import { withRooms } from './open';
import { howOpen } from './quay';
import { drawRefusal } from './refusal';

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
  for (const button of buttons) button.disabled = true;
  grid.append(...buttons);
  const note = make('div');
  part.append(note);
  hintLine(note, t('liveChecking'));
  void look();

  async function look(): Promise<void> {
    const openness = await howOpen(game);
    // The answer may come when this section is no longer shown.
    if (!note.isConnected) return;
    const isOpen = openness === 'open';
    for (const button of buttons) button.disabled = !isOpen;
    grid.hidden = !isOpen;
    note.hidden = isOpen;
    if (isOpen) return;
    note.replaceChildren();
    drawRefusal(note, openness, game);
    // Any refusal but "closed" may pass, so it is asked about again 20 s after the answer came.
    if (openness !== 'closed') setTimeout(again, RETRY_MS);
  }

  function again(): void {
    if (!note.isConnected) return;
    forgetProbe();
    void look();
  }
}
