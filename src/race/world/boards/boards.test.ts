/*
 * Runs the boards on a real race with a stubbed fleet, pool and crew, setting the sailor's board
 * by hand before each frame. The board that is shown moves at its own pace: a small change in the
 * state sets its direction, and the frame's seconds carry it on.
 */
import { Group, type Object3D } from 'three';
import { expect, test, vi } from 'vitest';
import { Race } from '#race/sim/race';
import { openWater } from '#race/sim/watermap';
import type { Services, Stage } from '../piece';
import { makeBoards } from './component';

test('a board goes on to where its sailor began to move it, and turns back from where it is', () => {
  const race = new Race({ venue: 'trakai', map: openWater(600), seed: 7, cls: 'ilca', nAI: 0 });
  const att = new Group();
  const crewAct = vi.fn();
  const services: Services = { crewAct };
  const pool = { take: vi.fn(), release: vi.fn() };
  const fleet = { get: () => ({ info: { id: 'me' }, att, hi: null }), pool };
  const boards = makeBoards({ race, fleet, services } as unknown as Stage)!;
  const { st } = race.me;
  const frame = (board: number, seconds = 0) => {
    st.board = board;
    boards.frame(race, seconds);
    return services.boardVis!('me');
  };
  expect([frame(0), services.boardEvt]).toEqual([0, undefined]);
  const blade = att.children[0] as Object3D;
  const down = blade.position.y;

  expect(frame(0.2, 0.4)).toBe(0.5);
  expect(services.boardEvt!.up).toBe(true);
  // The state has not changed since the last frame, yet the board goes on from 0.5 to the end.
  expect(frame(0.2, 0.4)).toBe(1);
  expect(blade.position.y).toBeGreaterThan(down + 0.3);
  // A drop of just 0.1 in the state turns it round.
  expect(frame(0.1, 0.4)).toBe(0.5);
  expect([services.boardEvt!.up, crewAct.mock.calls.length]).toEqual([false, 2]);
  expect(frame(0.3, 0.2)).toBeCloseTo(0.84);

  boards.dispose();
  expect([att.children.length, pool.release.mock.calls.length]).toEqual([0, 1]);
});
