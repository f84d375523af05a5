import { expect, test } from 'vitest';
import type { RaceBoat } from '#race/sim/types';
import { pack, unpack } from './boatstate';
import { FROM_RELAY, readMessage, TO_RELAY } from './messages';

const sailed = { x: 12.34, z: -5, hdg: 271.26, heel: -12.5, boom: 40.4, v: 1.5, spin: true, capsized: 0 };
/**
 * An empty `pen` object still counts as a penalty, so with the spinnaker up the flags are 1 + 8 =
 * 9.
 */
const boat = (st: object = {}, leg = 2) =>
  ({ st: { ...sailed, ...st }, p: { leg, ocs: false, finished: null }, pen: {} }) as unknown as RaceBoat;

test('a boat comes out of the network as it went in, but for the last digits', () => {
  const state = pack(boat(), 61.2345);
  // Math.round takes halves upwards, so a heel of -12.5 becomes -12, not -13. The heading goes as
  // 2713 tenths and returns as 271.3.
  expect(unpack([9, ...state])).toEqual([
    9,
    { t: 61.235, x: 12.3, z: -5, hdg: 271.3, heel: -12, boom: 40, v: 1.5, leg: 2, flags: 9 },
  ]);
});

test('a state with impossible numbers is sent within the limits, so that the relay takes it', () => {
  const lost = { x: 25_000, z: Number.NaN, hdg: 360, heel: 400, boom: Number.POSITIVE_INFINITY, v: -1 };
  const state = pack(boat(lost, 99), 1800);
  // Numbers that are not finite become 0 before the limits apply, so an infinite boom gives 0 and
  // not 90. The time of 1800 s is cut to the highest value, and a heading of 360 wraps to 0.
  expect(state).toEqual([1_560_000, 200_000, 0, 0, 90, 0, 0, 20, 9]);
  expect(pack(boat({ hdg: -10 }), 0)[3]).toBe(3500);
  expect(readMessage(TO_RELAY, JSON.stringify({ t: 's', d: state }))).not.toBeNull();
});

const room = {
  ...{
    t: 'room',
    code: 'ACDE3',
    state: 'lobby',
    boats: [{ id: 1, sail: '7', col: 0 }],
    you: 1,
    host: 1,
    ai: 0,
  },
  ...{ level: 'easy', seed: 5, fmt: 'quick', cls: 'ilca', venue: 'trakai', seq: 30 },
};
/**
 * One zero for each field of a state; the tables below put the boat's id in front, which makes ten
 * numbers.
 */
const state = [0, 0, 0, 0, 0, 0, 0, 0, 0];

test.each<[string, object | string, boolean]>([
  ['a room', room, true],
  ['a room with fields of a later version', { ...room, env: null, more: {} }, true],
  ['a player with letters on the sail', { ...room, boats: [{ id: 1, sail: '<b>', col: 0 }] }, false],
  ['more players than anybody can draw', { ...room, boats: Array(5000).fill(room.boats[0]) }, false],
  ['an unknown boat class', { ...room, cls: 'constructor' }, false],
  ['a wind that cannot be read', { ...room, env: 'u,10,n,n;now' }, false],
  ['states', { t: 'S', d: [[-3, ...state]] }, true],
  ['a state with a text in it', { t: 'S', d: [[1, ...state.slice(1), '0']] }, false],
  ['a state that is too long', { t: 'S', d: [[1, ...state, 0]] }, false],
  ['a finish long before the race', { t: 'fin', id: 1, rt: -1e12, pen: 0 }, false],
  ['a kind that every object has', { t: 'toString' }, false],
  ['no message', '[', false],
])('%s', (_, said, isSound) => {
  const message = readMessage(FROM_RELAY, typeof said === 'string' ? said : JSON.stringify(said));
  // An accepted message is handed on as it was parsed, so fields that the checks don't know are
  // still in it.
  expect(message).toEqual(isSound ? said : null);
});
