/*
 * Draws the room sheet from the state of `Rooms`: title and last note, then one body chosen by
 * `view`, then the way back. Buttons and the code form only call `Rooms`, which changes its `view`
 * and has the sheet drawn again. What is being typed lives in the field alone until the form is
 * sent, so a redraw before that brings back `rooms.typed`.
 */
import { make } from '#base/elements';
import { CODE_ALPHABET, CODE_LENGTH, codeOk } from '#race/wire/rooms';
import { t } from '#texts/strings';
import { chipBtn } from '../chrome/chips';
import { hintLine, row } from '../chrome/choices';
import type { Game } from '../game';
import { drawLobby, drawStart } from './lobby';
import { drawRefusal } from './refusal';
import type { Rooms } from './rooms';

export function drawRooms(game: Game, card: HTMLElement): void {
  // `game.rooms` has to be set before this sheet is drawn, as nothing here makes it.
  const rooms = game.rooms!;
  const { view, note } = rooms;
  const isFull = view === 'full' || view === 'anonfull';
  card.append(make('h2', { textContent: t(isFull ? 'liveFullTitle' : 'liveTitle') }));
  if (note) card.append(make('p', { className: 'tip', textContent: note }));
  if (view === 'connecting') hintLine(card, t('liveConnecting'));
  else if (view === 'choose') drawChoice(card, rooms);
  else if (view === 'lobby') drawLobby(card, rooms, game);
  else drawRefusal(card, view, game);
  const back = chipBtn(t(view === 'lobby' ? 'liveLeave' : 'back'), false, () => {
    // Called in every view, since it also drops a question that the relay has not answered yet;
    // otherwise a lost line could ask for the room again.
    rooms.leave();
    game.toMenu();
  });
  row(card).append(back);
  if (view === 'lobby') drawStart(card, rooms);
}

function drawChoice(card: HTMLElement, rooms: Rooms): void {
  hintLine(card, t('liveChooseHint'));
  const makeRoom = { type: 'button', className: 'big', textContent: t('liveMake') } as const;
  card.append(make('button', { ...makeRoom, onclick: () => void rooms.make() }));
  hintLine(card, t('liveJoinHint'));
  const code = make('input', {
    id: 'codeField',
    autocomplete: 'off',
    placeholder: 'ABCDE',
    value: rooms.typed,
  });
  Object.assign(code, { ariaLabel: t('liveCode'), autocapitalize: 'characters', spellcheck: false });
  const join = make('button', {
    className: 'chip',
    textContent: t('liveJoin'),
    disabled: !codeOk(rooms.typed),
  });
  code.addEventListener('input', () => {
    // Cleaned at each input, so that the button and `join` see the same text that the player sees.
    code.value = codeIn(code.value);
    join.disabled = !codeOk(code.value);
  });
  const form = make('form', { className: 'row2' }, code, join);
  form.addEventListener('submit', (event) => {
    // Without this the browser would send the form itself and load the page anew, which ends the
    // game.
    event.preventDefault();
    void rooms.join(code.value);
  });
  card.append(form);
}

/** What can be a room's code of a text, which may have been pasted with more. */
function codeIn(text: string): string {
  // Capitals come first, so "acde3" is looked up as "ACDE3". Characters outside the alphabet are
  // dropped before the cut, so spaces between letters do not use up places; a text that is too
  // short stays short, and `codeOk` decides on it.
  const letters = [...text.toUpperCase()].filter((letter) => CODE_ALPHABET.includes(letter));
  return letters.slice(0, CODE_LENGTH).join('');
}
