/*
 * Feeds `Pieces` stub makers and counts calls, to show that a failure in making or in moving a
 * piece stays with that piece.
 */
import { expect, test, vi } from 'vitest';
import type { Race } from '#race/sim/race';
import type { Piece, Stage } from './piece';
import { Pieces } from './pieces';

test('a piece that fails is told of once and let go, and the others go on', () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
  const make = (frame: () => void): Piece => ({ frame: vi.fn(frame), dispose: vi.fn() });
  const fail = () => {
    throw new Error('no');
  };
  const bad = make(fail);
  const good = make(() => {});
  const pieces = new Pieces({} as Stage, {
    unborn: fail,
    none: () => null,
    bad: () => bad,
    good: () => good,
  });
  pieces.frame({} as Race, 0);
  pieces.frame({} as Race, 0);
  pieces.dispose();
  // `unborn` throws in the constructor and `bad` in the first frame; by the second frame neither
  // is held, so no name comes twice.
  expect(warn.mock.calls.map(([name]) => name)).toEqual(['unborn', 'bad']);
  expect([bad, good].map(({ frame }) => vi.mocked(frame).mock.calls.length)).toEqual([1, 2]);
  // `bad` was disposed of when its frame failed, so the closing `dispose` finds only `good`.
  expect([bad, good].map(({ dispose }) => vi.mocked(dispose).mock.calls.length)).toEqual([1, 1]);
  warn.mockRestore();
});
