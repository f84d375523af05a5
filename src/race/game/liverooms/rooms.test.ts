import { expect, test, vi } from 'vitest';
import type { FromRelay } from '#race/wire/messages';
import type { Game } from '../game';
import { Live } from '../relayline/live';
import { Rooms } from './rooms';

/**
 * Vitest lifts `vi.mock` above this line, so the factory may read it only later, inside `reach`,
 * and not while the class is being made.
 */
let openness = 'open';

vi.mock('./quay', () => ({
  /** Open unless a test says otherwise, with a line that carries nothing. */
  Quay: class {
    live: Live | null = null;
    constructor(
      _: Game,
      private readonly listen: (live: Live) => void,
    ) {}
    async reach() {
      if (openness !== 'open') return openness;
      if (!this.live) {
        this.live = new Live('ws://relay', { sail: '7', col: 0 });
        // Registered ahead of the listeners of `Rooms`, whose answer to 'close' calls `reach` at
        // once: if `live` were still set then, the dead line would be handed out again.
        this.live.on('close', () => {
          this.live = null;
        });
        this.listen(this.live);
      }
      return 'open';
    }
  },
}));

test('a room is asked for once more when the line dies before the answer', async () => {
  const lines: Live[] = [];
  vi.spyOn(Live.prototype, 'join').mockImplementation(function (this: Live) {
    lines.push(this);
  });
  const rooms = new Rooms({ sheets: { open: 'rooms', redraw() {} } } as unknown as Game);
  const breakLine = async () => {
    (lines.at(-1) as unknown as { broke(event: object): void }).broke({ code: 1006 });
    // Lets the promises behind the second asking settle, so that its `join` is in `lines` before
    // anything is checked.
    await new Promise((done) => setTimeout(done));
  };
  await rooms.join('ACDE3');
  await breakLine();
  // Two different lines, as the set counts a line only once however often it was asked.
  expect([new Set(lines).size, rooms.view]).toEqual([2, 'connecting']);
  await breakLine();
  // The second asking leaves no `askAgain` behind, so this break leads to the choice and not to a
  // third line.
  expect([lines.length, rooms.view]).toEqual([2, 'choose']);
});

test('whoever is refused a room can choose again', async () => {
  let line: Live | undefined;
  vi.spyOn(Live.prototype, 'join').mockImplementation(function (this: Live) {
    line = this;
  });
  const rooms = new Rooms({ sheets: { open: 'rooms', redraw() {} }, toast() {} } as unknown as Game);
  await rooms.join('ACDE3');
  // This code is not in BACK_TO_CHOICE; the way back opens because the question was still
  // unanswered.
  (line as unknown as { hear(said: FromRelay): void }).hear({ t: 'err', e: 'limit_ip' });
  expect(rooms.view).toBe('choose');
});

test('whoever loses the line in a lobby keeps the room’s code until the room answers again, or is gone', async () => {
  vi.useFakeTimers();
  vi.stubGlobal('location', new URL('http://sail.test/race/'));
  vi.stubGlobal('history', {
    replaceState: (_: unknown, __: string, url: URL) => vi.stubGlobal('location', url),
  });
  const lines: Live[] = [];
  vi.spyOn(Live.prototype, 'join').mockImplementation(function (this: Live) {
    lines.push(this);
  });
  const rooms = new Rooms({ sheets: { open: 'rooms', redraw() {} }, toast() {} } as unknown as Game);
  const hear = (said: object) => (lines.at(-1) as unknown as { hear(said: object): void }).hear(said);
  const breakLine = () => (lines.at(-1) as unknown as { broke(event: object): void }).broke({ code: 1006 });
  const room = { t: 'room', code: 'ACDE3', state: 'lobby', boats: [], you: 1, host: 1 };
  await rooms.join('ACDE3');
  hear(room);

  openness = 'offline';
  breakLine();
  expect(rooms).toMatchObject({ view: 'lobby', note: 'Connection lost — reconnecting…', isAway: true });
  // Tries fall at 0, 3, 6 and 9 seconds, and none of them joins while the relay is offline.
  await vi.advanceTimersByTimeAsync(10_000);
  expect(rooms).toMatchObject({ view: 'lobby', room: { code: 'ACDE3' } });
  expect(rooms.note).toMatch('Live racing needs a connection.');
  openness = 'open';
  // Reaches 13 seconds, so that just the try at 12 finds the relay open and asks for the room.
  await vi.advanceTimersByTimeAsync(3000);
  hear(room);
  expect(rooms).toMatchObject({ view: 'lobby', note: '', isAway: false });
  // The room's answer has to stop the timer, or more joins would follow the first one and the one
  // that came back.
  await vi.advanceTimersByTimeAsync(10_000);
  expect(lines.length).toBe(2);

  breakLine();
  await vi.advanceTimersByTimeAsync(0);
  hear({ t: 'err', e: 'no_room' });
  expect(rooms).toMatchObject({ view: 'choose', note: 'No room with that code.', room: null });
  expect(location.search).toBe('');
  vi.useRealTimers();
  vi.unstubAllGlobals();
});
