/*
 * Tests how a room's description becomes the race on one player's screen, and how the maker's
 * choices become the room's wind and light.
 */
import { expect, test } from 'vitest';
import type { RoomInfo } from '#race/wire/messages';
import type { GamePrefs } from '../prefs';
import { roomEnv, roomRace } from './plan';

/**
 * Boats 1 and 2 share the number 7, so that telling them apart is tested too.
 */
const boats = [1, 2, 3].map((id) => ({ id, sail: id < 3 ? '7' : '8', col: id }));
const room = (more: Partial<RoomInfo> = {}): RoomInfo => ({
  ...{
    code: 'ACDE3',
    state: 'countdown',
    boats,
    you: 2,
    host: 1,
    ai: 2,
    level: 'hard',
    seed: 5,
    fmt: 'full',
  },
  ...{ cls: 'ilca', venue: 'trakai', seq: 30, env: '230,12,g,s;dusk' },
  ...more,
});
const prefs = {
  assist: 'easy',
  sail: '7',
  nation: 'LTU',
  hull: '#fff',
  accent: '#123456',
  laps: 2,
} as GamePrefs;

test('every screen lays the room’s course, and finds the others in their places', () => {
  // Three boats and two computer sailors make 5. The player is second of three: -0.7 + 1.4 × 1 / 2
  // = 0. The room's single lap wins over the 2 in the prefs.
  expect(roomRace(room(), prefs)).toMatchObject({
    ...{ fmt: 'full', laps: 1, fleetSize: 5, windParams: '230,12,g,s', player: { accent: '#ff5b2e' } },
    live: {
      meSlot: 0,
      aiRemote: true,
      remotes: [
        { id: 'h1', sail: '7' },
        { id: 'h3', sail: '8' },
      ],
    },
  });
  // A `fleet` given by the room wins over the count of 5.
  const seenByFirst = roomRace(room({ you: 1, fleet: 4, env: null }), prefs);
  expect(seenByFirst).toMatchObject({ fleetSize: 4, windParams: null });
  expect(seenByFirst.live).toMatchObject({ meSlot: -0.7, aiRemote: false, remotes: [{ sail: '7·2' }, {}] });
  // A player alone starts in the middle, without a division by zero.
  expect(roomRace(room({ boats: [boats[1]!] }), prefs).live!.meSlot).toBe(0);
});

test('a room has its maker’s wind, and the afternoon where the maker chose the time of day "now"', () => {
  const wind = 'u,10,n,n';
  expect(roomEnv({ mode: 'custom', wind, tod: 'now' } as GamePrefs)).toBe('u,10,n,n;afternoon');
  expect(roomEnv({ mode: 'daily', wind, tod: 'dusk' } as GamePrefs)).toBeNull();
});
