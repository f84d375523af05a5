/*
 * Sails one race twice in step. In the first the autopilot steers the player's boat; in the second
 * that boat is a remote, known only from packed states that arrive late over a simulated line.
 * Each step measures how far the remote is from the true boat and how it moved since the step
 * before, and the limits are checked once the first boat has finished.
 */
import { expect, test } from 'vitest';
import { angDiff } from '#base/geo';
import { mulberry32 } from '#base/rng';
import { Race } from '#race/sim/race';
import type { RaceOptions } from '#race/sim/types';
import { openWater } from '#race/sim/watermap';
import { pack, unpack } from './boatstate';

/** Steps of the race. */
const SECOND = 60;
const STATE_EVERY = 6;
/** Seconds that a state takes from screen to screen, and for which the line now and then holds all of them back. */
const LINES = {
  good: { least: 0.02, most: 0.14, stall: 0 },
  bad: { least: 0.4, most: 0.6, stall: 2 },
};
const STALL_EVERY = 10 * SECOND;
/** While the newest state is no older than this, the line is not stalled. */
const FLOWING_S = 0.7;

test.each(['good', 'bad'] as const)(
  'on a %s line a boat is seen about where it is, and never leaps',
  (name) => {
    const { least, most, stall } = LINES[name];
    const options: RaceOptions = {
      ...{ venue: 'trakai', cls: 'optimist', fmt: 'quick', seed: 11, nAI: 0, map: openWater(900) },
      autopilot: 'hard',
    };
    const there = new Race(options);
    const here = new Race({ ...options, live: { remotes: [{ id: 'h1', sail: '1', color: '#ffffff' }] } });
    const boat = here.boats[1]!;
    const chance = mulberry32(5);
    const onTheWay: { at: number; state: number[] }[] = [];
    const last = { x: 0, z: 0 };
    const off: number[] = [];
    let [free, backward, leap] = [0, 0, 0];

    for (let n = 0; there.me.p.finished === null; n++) {
      there.step();
      here.step();
      // `free` is the earliest time at which the line delivers again. On the bad line a stall at
      // 10 s sets it to 12, so a state packed at 11 s, due by 11.6, waits and arrives in a bunch
      // with the others.
      if (n % STALL_EVERY === 0) free = n / SECOND + stall;
      if (n % STATE_EVERY === 0) {
        free = Math.max(free, n / SECOND + least + chance() * (most - least));
        onTheWay.push({ at: free, state: pack(there.me, there.t) });
      }
      while (onTheWay[0] && onTheWay[0].at <= n / SECOND) {
        here.pushRemote('h1', unpack([1, ...onTheWay.shift()!.state])[1]);
      }
      const { x, z, hdg } = boat.st;
      // `last` begins at the origin, so the first step would count as a huge leap; the opening ten
      // seconds are left out.
      if (n > STALL_EVERY) {
        const [dx, dz] = [x - last.x, z - last.z];
        // Heading 0 points to negative z, hence the minus: a move along positive x gives 90
        // degrees.
        const turned = Math.abs(angDiff(hdg, (Math.atan2(dx, -dz) * 180) / Math.PI));
        if (turned > 90) backward = Math.max(backward, Math.hypot(dx, dz));
        leap = Math.max(leap, Math.hypot(dx, dz));
        if (here.t - boat.net!.buf.at(-1)!.t < FLOWING_S)
          off.push(Math.hypot(x - there.me.st.x, z - there.me.st.z) / here.cls.length);
      }
      Object.assign(last, { x, z });
    }

    off.sort((a, b) => a - b);
    expect(off[Math.floor(0.95 * off.length)]).toBeLessThan(0.6);
    expect(backward).toBeLessThan(0.05);
    expect(leap).toBeLessThan(0.4);
  },
);
