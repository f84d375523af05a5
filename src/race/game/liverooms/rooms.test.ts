import { expect, test, vi } from 'vitest';
import type { FromRelay } from '#race/wire/messages';
import type { Game } from '../game';
import { Live } from '../relayline/live';
import { Rooms } from './rooms';

vi.mock('./quay', () => ({
  /** Always open, with a line that carries nothing. */
  Quay: class {
    live: Live | null = null;
    constructor(
      _: Game,
      private readonly listen: (live: Live) => void,
    ) {}
    async reach() {
      if (!this.live) {
        this.live = new Live('ws://relay', { sail: '7', col: 0 });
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
    await new Promise((done) => setTimeout(done));
  };
  await rooms.join('ACDE3');
  await breakLine();
  expect([new Set(lines).size, rooms.view]).toEqual([2, 'connecting']);
  await breakLine();
  expect([lines.length, rooms.view]).toEqual([2, 'choose']);
});

test('whoever is refused a room can choose again', async () => {
  let line: Live | undefined;
  vi.spyOn(Live.prototype, 'join').mockImplementation(function (this: Live) {
    line = this;
  });
  const rooms = new Rooms({ sheets: { open: 'rooms', redraw() {} }, toast() {} } as unknown as Game);
  await rooms.join('ACDE3');
  (line as unknown as { hear(said: FromRelay): void }).hear({ t: 'err', e: 'limit_ip' });
  expect(rooms.view).toBe('choose');
});
