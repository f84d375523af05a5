/*
 * Runs `Poses` against real races and the boom hint against made-up wind angles. The first two
 * tests change the race or its clock, call `update`, and only then read `sample`, because poses
 * are written by `update` alone. The third feeds one hint frame after frame, since its smoothed
 * rate builds up from call to call.
 */
import { expect, test } from 'vitest';
import { Race } from '#race/sim/race';
import type { Ghost, RaceOptions, RecordedPose } from '#race/sim/types';
import { openWater } from '#race/sim/watermap';
import { makeBoomHint, updateBoomHint } from './boomhint';
import { Poses } from './poses';

const FRAME_S = 1 / 60;

const race = (more: Partial<RaceOptions> = {}) =>
  new Race({ venue: 'trakai', map: openWater(600), seed: 7, windParams: '300,10,n,n', nAI: 1, ...more });

test('only what is on the water now is drawn', () => {
  const poses = new Poses([], ['W']);
  // The recorded boat's `pose` reads this variable anew at each call, so setting it to null later
  // opens a gap in the recording.
  let recorded: RecordedPose | null = { x: 5, z: 6, hdg: 90, heel: 20, pitch: 2, sog: 0 };
  const it = race({
    live: { remotes: [{ id: 'h1', sail: '12', color: '#ff0000' }] },
    recorded: [
      {
        id: 'r:coach',
        boatId: 'coach',
        name: 'Coach',
        short: 'Coach',
        sail: '',
        model: 'motorboat',
        scenery: true,
        pose: () => recorded,
      },
    ],
  });
  const shown = () => {
    it.step();
    poses.update(it, FRAME_S);
    return ['me', 'h1', 'r:coach', 'mark-W', 'mark-boat'].filter((id) => poses.sample(id));
  };
  // `h1` is missing until its first report is pushed. `mark-boat` is there although only `W` was
  // passed in, as `Poses` keeps a pose for the committee boat itself.
  expect(shown()).toEqual(['me', 'r:coach', 'mark-W', 'mark-boat']);
  // The recording says 20 degrees of heel, but scenery is drawn upright.
  expect(poses.sample('r:coach')).toMatchObject({ x: 5, z: 6, heel: 0 });
  it.pushRemote('h1', { t: it.t, x: 1, z: 2, hdg: 0, heel: 0, boom: 0, v: 2, leg: 0, flags: 0 });
  recorded = null;
  expect(shown()).toEqual(['me', 'h1', 'mark-W', 'mark-boat']);
  it.remoteGone('h1');
  expect(shown()).toEqual(['me', 'mark-W', 'mark-boat']);
});

test('a ghost comes with its first sample and stays for a while after its finish', () => {
  const it = race();
  const g = { rate: 1, t0: 0, finish: 2, x: [0, 1, 2], z: [0, 0, 0], h: [90, 90, 90], heel: [9, 9, 9] };
  const ghost = { label: 'Best', g: { ...g, boom: [45, 45, 45] } as unknown as Ghost };
  const poses = new Poses([ghost], []);
  // The finish at 2 s plus the 20 s that a ghost stays makes 22 s the limit, so 21.9 still shows
  // it at its last place and 22.1 does not.
  const seen = [-1, 1.5, 21.9, 22.1].map((t) => {
    it.t = t;
    poses.update(it, FRAME_S);
    const pose = poses.sample('ghost0');
    return pose && [pose.x, pose.heel];
  });
  expect(seen).toEqual([null, [1.5, 9], [2, 0], null]);
});

test('the sailor hears of the boom before it comes over', () => {
  const hint = makeBoomHint({ awa: 30, boomSide: -1 });
  const sides = [];
  // Each step turns the boat by half a degree. The boom itself stays at −1 throughout, so a side
  // of 1 can only come from the forecast.
  for (let awa = 30; awa > 5; awa -= 30 * FRAME_S) {
    const { side, sure } = updateBoomHint(hint, { awa, boomSide: -1 }, FRAME_S);
    if (side === 1) sides.push([awa, sure]);
  }
  // Turning by 30 degrees a second, it crosses the wind within the next 0.45 s.
  expect(sides[0]).toEqual([expect.closeTo(13.25, 0), true]);
  // With a `dt` of 0 the rate is kept as it was, though the angle has jumped to 10.
  expect(updateBoomHint(hint, { awa: 10, boomSide: -1 }, 0).rate).toBeCloseTo(-30, 0);
});
