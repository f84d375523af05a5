import { vi } from 'vitest';
import { WebSocket } from 'ws';
import { LiveRace } from '#race/game/liverooms/liverace';
import { roomRace } from '#race/game/liverooms/plan';
import type { GamePrefs } from '#race/game/prefs';
import { Live, type LiveEvents } from '#race/game/relayline/live';
import { Race } from '#race/sim/race';
import { openWater } from '#race/sim/watermap';
import type { RoomWishes } from '#race/wire/messages';

/** When the machine halts for longer than this, ms, the hurried clock halts too, or the race would lose many seconds. */
const LONGEST_TICK_MS = 10;

/** Makes this process a page of a site, whose clocks and timers run so many times faster: whole races fit into a test. */
export function beAPage(site: string, hurry = 1): void {
  const { setTimeout: wait, setInterval: repeat, fetch: read } = globalThis;
  const now = performance.now.bind(performance);
  let looked = now();
  let clock = looked;
  vi.spyOn(performance, 'now').mockImplementation(() => {
    const passed = now() - looked;
    looked += passed;
    clock += hurry * Math.min(passed, LONGEST_TICK_MS);
    return clock;
  });
  const sooner =
    (timer: typeof wait) =>
    (run: () => void, ms = 0, ...words: []) =>
      timer(run, ms / hurry, ...words);
  vi.stubGlobal('setTimeout', sooner(wait));
  vi.stubGlobal('setInterval', sooner(repeat as typeof wait));
  vi.stubGlobal('location', new URL(site));
  vi.stubGlobal('WebSocket', PageSocket);
  vi.stubGlobal('fetch', (address: string, init?: RequestInit) =>
    read(new URL(address, location.href), init),
  );
}

/** A page's sockets fail without a sound. */
class PageSocket extends WebSocket {
  constructor(url: string) {
    super(url);
    this.on('error', () => {});
  }
}

export const WISHES: RoomWishes = {
  ...{ venue: 'trakai', cls: 'optimist', fmt: 'quick', seq: 30, ai: 0, level: 'hard' },
  env: 'u,10,c,s;noon',
};

const FRAME_MS = 40;

/** A player's screen without a picture, whose boat sails itself. */
export class Sailor {
  readonly live: Live;
  race: LiveRace | null = null;
  /** The names of all that happened to the line. */
  readonly log: string[] = [];
  private readonly frames: ReturnType<typeof setInterval>;

  constructor(relay: string, sail = '7') {
    this.live = new Live(relay, { sail, col: 0 });
    this.live
      .on('room', (room) => {
        if (this.race) this.race.update(room);
        else if (room.state !== 'lobby') {
          const race = new Race({
            ...roomRace(room, { assist: 'easy', accent: '' } as GamePrefs),
            ...{ map: openWater(900), autopilot: 'hard' },
          });
          this.race = new LiveRace(this.live, race, room);
        }
      })
      .on('states', (states) => this.race?.see(states))
      .on('fin', (fin) => this.race?.finish(fin))
      .on('left', ({ id }) => this.race?.leave(id))
      .on('nf', ({ why }) => this.log.push(`not counted: ${why}`))
      .on('results', ({ rows }) => {
        if (this.race) this.race.results = rows;
      })
      .on('err', ({ e }) => this.log.push(e))
      .on('resumed', () => this.race?.catchUp())
      .on('close', () => this.race?.lose());
    for (const name of ['reconnecting', 'resumed', 'close'] as const) {
      this.live.on(name, () => this.log.push(name));
    }
    let last = performance.now();
    this.frames = setInterval(() => {
      const now = performance.now();
      this.race?.sail((now - last) / 1000);
      last = now;
      this.race?.race.drain();
    }, FRAME_MS);
  }

  /** Resolves with the next event of a name. */
  next<Name extends keyof LiveEvents>(name: Name): Promise<LiveEvents[Name]> {
    return new Promise((resolve) => this.live.on(name, resolve));
  }

  close(): void {
    clearInterval(this.frames);
    this.live.close();
  }
}
