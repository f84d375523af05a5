/*
 * Draws a room's lobby from the room as it is at that moment: its code, race, wind and crews, and
 * a start button for whoever may use it. Only the status line changes by itself, on a timer that
 * ends with the line; the rest stays as drawn. Both drawing functions need `rooms.room` to be set.
 */
import { make, setText } from '#base/elements';
import { parseWind } from '#race/sim/wind';
import type { RoomInfo } from '#race/wire/messages';
import { t } from '#texts/strings';
import { chipBtn } from '../chrome/chips';
import { hintLine, row } from '../chrome/choices';
import type { Game } from '../game';
import { COLOURS } from '../relayline/colours';
import { giveLink } from '../results/share';
import { venueName } from '../venues';
import { shownSail, todOf, windOf } from './plan';
import type { Rooms } from './rooms';

const STATUS_MS = 500;

/** Who is in the room, what will be sailed, and when. */
export function drawLobby(card: HTMLElement, rooms: Rooms, game: Game): void {
  const room = rooms.room!;
  const { code, pub, boats, ai } = room;
  hintLine(card, t(pub ? 'liveQuickRoom' : 'liveCodeIs'));
  card.append(make('p', { id: 'roomCode', textContent: code }));
  if (!pub) row(card).append(chipBtn(t('liveShare'), false, () => void shareRoom(game, code)));
  hintLine(card, raceLine(room, game));
  if (room.env) hintLine(card, windLine(room));
  else if (startsRace(room)) hintLine(card, t(rooms.isMaker ? 'liveEnvHint' : 'envLive'));
  card.append(make('ul', { className: 'crews' }, ...boats.map((boat) => boatRow(room, boat))));
  if (ai) hintLine(card, t('liveAi', { n: ai }));
  // Sail numbers 7, 7 and 8 make a set of 2 for 3 boats, so the hint appears.
  if (new Set(boats.map(({ sail }) => sail)).size < boats.length) hintLine(card, t('liveSameNumber'));
  keepStatus(hintLine(card, ''), rooms);
}

/** For whoever may start the race, always in sight. */
export function drawStart(card: HTMLElement, rooms: Rooms): void {
  if (!startsRace(rooms.room!)) return;
  const start = { id: 'liveStart', type: 'button', className: 'big', textContent: t('liveStart') } as const;
  const button = make('button', { ...start, disabled: rooms.isAway, onclick: () => rooms.start() });
  card.append(make('div', { className: 'go-bar' }, button));
}

/**
 * A quick room has a host too, but no start button: its status counts down to `startAt`.
 */
function startsRace({ pub, you, host }: RoomInfo): boolean {
  return you === host && !pub;
}

function boatRow(room: RoomInfo, boat: RoomInfo['boats'][number]): HTMLElement {
  const { you, host, pub } = room;
  const dot = make('i');
  dot.style.background = COLOURS[boat.col] ?? '#ffffff';
  const marks = [boat.id === you ? t('you') : '', boat.id === host && !pub ? `★ ${t('liveHost')}` : ''];
  const className = boat.id === you ? 'me' : '';
  return make(
    'li',
    { className },
    dot,
    make('b', { textContent: shownSail(room, boat) }),
    marks.join(' ').trim(),
  );
}

function raceLine({ cls, venue, fmt }: RoomInfo, { venues, lang }: Game): string {
  // A venue that is not in the list is shown by its bare key.
  const row = venues.find(venue);
  const place = row ? venueName(row, lang) : venue;
  return [t(`cls_${cls}`), place, t(fmt === 'quick' ? 'lenQuick' : 'lenFull')].join(' · ');
}

function windLine(room: RoomInfo): string {
  // Called only when the room has an `env`, so there is a wind to parse.
  const wind = parseWind(windOf(room))!;
  const from = wind.dir === null ? t('envUsual') : `${t('envFrom')} ${wind.dir}°`;
  const more = [`${wind.kn} kn`, t(`envG_${wind.gust}`), t(`envS_${wind.shift}`), t(`tod_${todOf(room)}`)];
  return [`${t('envWind')}: ${from}`, ...more].join(' · ');
}

/** Writes what is waited for, for as long as the line is on the page. */
function keepStatus(line: HTMLElement, rooms: Rooms): void {
  const write = () => {
    // Leaving the room or redrawing the lobby stops the timer at its next tick.
    if (line.isConnected && rooms.room) setText(line, statusOf(rooms.room, rooms.now));
    else clearInterval(timer);
  };
  const timer = setInterval(write, STATUS_MS);
  // This has to come after `timer` is set, since `write` may clear it. The line must be on the
  // page by now, or the status stays empty.
  write();
}

function statusOf({ pub, startAt, you, host, boats }: RoomInfo, now: number): string {
  // With 4200 ms to go this says 5, and once the time has passed it stays at 0.
  if (pub && startAt) return t('liveStartsIn', { s: Math.max(0, Math.ceil((startAt - now) / 1000)) });
  if (you !== host) return t('liveWaitHost');
  return boats.length < 2 ? t('liveWaitFriends') : '';
}

async function shareRoom(game: Game, code: string): Promise<void> {
  game.vstats?.ev('share', { a: 'made', what: 'room' });
  await giveLink(game, `${location.origin}${location.pathname}?room=${code}`);
}
