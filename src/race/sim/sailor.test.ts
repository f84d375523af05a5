/*
 * Checks the computer sailors at three depths: whole races with a full fleet, a single boat
 * stepped through the physics, and one call to a decision, control or avoidance function. The last
 * two kinds build their boats by hand, with the wind from heading 0, so headings turn into wind
 * angles by a change of sign. Most expectations are bounds on angles or rudder, because the
 * sailors steer with small errors of their own. The races instead count events and read each
 * boat's progress.
 */
import { describe, expect, test } from 'vitest';
import { angDiff } from '#base/geo';
import { CLASSES } from './classes';
import { across, along, layCourse, makeProgress } from './course';
import { makePenalty } from './judge/rules';
import { bestVmg, makeBoat, step } from './physics';
import { Race } from './race';
import { decide, makeAI } from './sailor/ai';
import { aiAvoid } from './sailor/avoid';
import { aiControls } from './sailor/controls';
import { aiKinetics } from './sailor/kinetics';
import { startSpot, timeToCover } from './sailor/startspot';
import type { AiContext, AiState, BoatClass, Course, RaceEvent, RuleBoat } from './types';
import { openWater } from './watermap';

/**
 * Metres per second, used both for the wind put on a hand-made boat and for the angles it should
 * sail; the two must agree, so a test that sails in another wind replaces `vmg` too.
 */
const TWS = 6;
const ILCA = CLASSES.ilca;

function courseFor(cls: BoatClass): Course {
  return layCourse({ map: openWater(800), cls, seed: 3, twd: 0 })!;
}

/** A boat at a place of the course, metres upwind of the line and to starboard of its middle. */
function helm(up: number, right: number, twa: number, more: Partial<AiContext> = {}) {
  // The heading is −`twa` because the wind blows from 0: 45 gives heading −45, which is starboard
  // tack.
  const cls = more.cls ?? ILCA;
  const course = more.course ?? courseFor(cls);
  const { origin, u, c } = course;
  const st = makeBoat(origin.x + up * u[0] + right * c[0], origin.z + up * u[1] + right * c[1], -twa, 2);
  Object.assign(st, { twa, tws: TWS });
  // `more.p` is spread last, so a test that passes a whole progress record also replaces the leg
  // and start given here and must name them again if it needs them. `st` and `p` stand after
  // `...more` below so that the boat built here and the merged progress win.
  const p = { ...makeProgress(), leg: 1, started: 1, ...more.p };
  const context: AiContext = {
    course,
    cls,
    t: 60,
    gunT: 0,
    vmg: bestVmg(cls, TWS),
    decide: true,
    ...more,
    st,
    p,
  };
  return context;
}

/**
 * The heading the sailor wants, turned back into a wind angle: positive on starboard tack,
 * negative on port.
 */
const wantedTwa = (ai: AiState, c: AiContext) =>
  angDiff(decide(ai, c, c.st.twd, c.st.twa < 0 ? -1 : 1, c.vmg.up.twa), c.st.twd);

/**
 * With the wind from 0, heading 315 gives 45, starboard tack, and heading 45 gives −45, port tack.
 */
const view = (id: string, x: number, z: number, hdg: number, v = 2): RuleBoat => ({
  id,
  x,
  z,
  hdg,
  twa: angDiff(hdg, 0),
  v,
  length: ILCA.length,
  beam: ILCA.beam,
});

describe('a fleet of computer sailors', { timeout: 30_000 }, () => {
  test.each([
    ['optimist', '200,12,n,n'],
    ['ilca', '200,22,n,n'],
    ['platu', '200,7,n,n'],
  ])('%s sails round the course in a wind of %s', (cls, windParams) => {
    // Five computer sailors and the player's boat on autopilot make the six that each count below
    // expects.
    const race = new Race({
      venue: 'trakai',
      map: openWater(900),
      cls,
      windParams,
      seed: 5,
      fmt: 'quick',
      nAI: 5,
      level: 'hard',
      autopilot: 'hard',
    });
    const events: RaceEvent[] = [];
    // The time limit lets a boat that never finishes fail the counts instead of looping for ever.
    while (race.t < 900 && race.boats.some(({ p }) => p.finished === null)) {
      race.step();
      if (race.events.length) events.push(...race.drain());
    }
    const count = (kind: string) => events.filter((event) => event.kind === kind).length;
    expect([count('started'), count('rounded'), count('finished')]).toEqual([6, 6, 6]);
    expect(events.filter(({ kind, lvl = 0 }) => kind === 'watchdog' && lvl > 1)).toEqual([]);
    const late = race.boats.map(({ p }) => p.started!);
    expect(Math.min(...late)).toBeLessThan(6);
  });
});

describe('a sailor', () => {
  test('is drawn from the seed and its id', () => {
    const drawn = ({ late, ph, layErr }: AiState) => [late, ...ph, layErr];
    // The slots differ on purpose: a place on the line must not change the draws.
    expect(drawn(makeAI('ai1', 'hard', 9, 0))).toEqual(drawn(makeAI('ai1', 'hard', 9, 0.5)));
    expect(drawn(makeAI('ai2', 'hard', 9, 0))).not.toEqual(drawn(makeAI('ai1', 'hard', 9, 0)));
    // An unknown level keeps its name but gets the skill of `medium`.
    const { level, S } = makeAI('ai1', 'expert', 9, 0);
    expect([level, S]).toEqual(['expert', makeAI('ai1', 'medium', 9, 0).S]);
  });

  test('knows how long a run to the line takes', () => {
    expect(timeToCover(0, 1, 2, 3)).toBe(0);
    // Starting at 5, faster than the wanted 2, earns no credit: 10 m at 2 m/s is 5 s.
    expect(timeToCover(10, 5, 2, 3)).toBeCloseTo(5);
    expect(timeToCover(1, 0, 0, 3)).toBeGreaterThan(5);
    const T = timeToCover(12, 0.5, 2, 3);
    // Distance covered while speed rises from 0.5 towards 2 with a time constant of 3 s; 1.5 is
    // the speed still lacking at the outset.
    expect(2 * T - 1.5 * 3 * (1 - Math.exp(-T / 3))).toBeCloseTo(12);
  });

  test('holds below the line, inside its ends', () => {
    const course = courseFor(ILCA);
    // Slots past ±1 must give the same places as the ends themselves.
    const places = [-3, -1, 0, 1, 3].map((slot) => startSpot(course, ILCA, slot));
    expect(places[0]).toEqual(places[1]);
    expect(places[4]).toEqual(places[3]);
    for (const { P, H, dH } of places) {
      expect(along(course, H.x, H.z)).toBeCloseTo(-dH);
      expect(Math.abs(across(course, P.x, P.z))).toBeLessThan(course.lineM / 2 - ILCA.length);
      expect(across(course, P.x, P.z)).toBeLessThan(across(course, H.x, H.z));
    }
  });

  test('comes back when it is over early', () => {
    const early = helm(4, 0, 45, { t: 1, p: { ...makeProgress(), gunSeen: true, ocs: true } });
    const ai = makeAI('ai0', 'hard', 1, 0);
    expect(Math.abs(wantedTwa(ai, early))).toBeGreaterThan(90);
    expect(ai.mode).toBe('back');
  });

  test('goes on round the windward mark, never back', () => {
    const course = courseFor(ILCA);
    // Times the 1.5 below, each place lies 2.4 hull lengths from the mark.
    const offset = 1.6 * ILCA.length;
    // From its starboard side over the top and down again, each time counter-clockwise.
    const wanted = [
      { at: [0, 1.5], twa: [30, 90] },
      { at: [1.5, 0], twa: [80, 130] },
      { at: [0, -1.5], twa: [130, 180] },
    ];
    for (const { at, twa } of wanted) {
      const c = helm(course.L + at[0]! * offset, at[1]! * offset, 60, { course });
      // A new sailor for each place, so no side or heading chosen at the last one carries over.
      const angle = Math.abs(wantedTwa(makeAI('ai0', 'hard', 1, 0), c));
      expect(angle).toBeGreaterThanOrEqual(twa[0]!);
      expect(angle).toBeLessThanOrEqual(twa[1]!);
    }
  });

  test('sails to the gate from far off to the side', () => {
    const course = courseFor(ILCA);
    const c = helm(60, 150, -140, { course, p: { ...makeProgress(), leg: 2, started: 1 } });
    const ai = makeAI('ai0', 'medium', 1, 0);
    const env = { wind: () => ({ twd: 0, tws: TWS, gust: 0 }), t: c.t };
    while (c.t < 300 && along(course, c.st.x, c.st.z) > -course.L / 4) {
      step(c.st, aiControls(ai, c), ILCA, env, 1 / 60);
      // The sailor reads `c.t` and the physics `env.t`, so both clocks must advance together.
      c.t += 1 / 60;
      env.t = c.t;
    }
    expect(Math.abs(across(course, c.st.x, c.st.z))).toBeLessThan(course.gateHalf);
  });
});

describe('at the helm', () => {
  // The copy keeps one call's result apart from whatever a later call writes.
  const steered = (c: AiContext, ai = makeAI('ai0', 'hard', 1, 0)) => ({ ...aiControls(ai, c) });

  test('bears away out of irons, and keeps nothing of an earlier step', () => {
    const c = helm(50, 0, 10);
    Object.assign(c.st, { irons: true, v: 0 });
    const ai = makeAI('ai0', 'hard', 1, 0);
    ai.ironsT = 2.1;
    const { rudder, autoTrim, spin } = steered(c, ai);
    // The wind is 10° to starboard, so −0.9, helm to port, turns the bow away from it.
    expect([rudder, autoTrim, spin]).toEqual([-0.9, true, false]);
  });

  test('waits with a tack until the course is clear', () => {
    const c = helm(200, -150, 45);
    const ai = makeAI('ai0', 'hard', 1, 0);
    const rudder = (others: RuleBoat[]) => {
      // Both calls share one sailor; without this reset the second would start from the first
      // one's decision.
      Object.assign(ai, { side: -1, hd: undefined });
      return steered({ ...c, others }, ai).rudder!;
    };
    expect(rudder([])).toBeGreaterThan(0.8);
    // The other boat lies stopped 8 m across and 8 m upwind, right on heading 45, where the tack
    // would lead.
    expect(Math.abs(rudder([view('b', c.st.x + 8, c.st.z - 8, 0, 0)]))).toBeLessThan(0.3);
  });

  test('turns a penalty away from the wind first, clear of marks', () => {
    const penalty = makePenalty('port');
    const starboard = helm(50, 0, 45, { penalty });
    expect(steered(starboard).rudder).toBe(-0.9);
    expect(steered(helm(50, 0, -45, { penalty })).rudder).toBe(0.9);
    expect(Math.abs(steered({ ...starboard, penPause: true }).rudder!)).toBeLessThan(0.9);
  });

  test('tacks in a wind too strong to gather speed in', () => {
    const c = helm(100, 150, -50);
    const ai = makeAI('ai0', 'medium', 1, 0);
    const env = { wind: () => ({ twd: 0, tws: 13, gust: 0 }), t: c.t };
    Object.assign(c, { vmg: bestVmg(ILCA, 13) });
    c.st.v = 0.5;
    while (c.t < 90 && c.st.tacks === 0) {
      step(c.st, aiControls(ai, c), ILCA, env, 1 / 60);
      c.t += 1 / 60;
      env.t = c.t;
    }
    expect(c.st.tacks).toBe(1);
  });

  test('flattens a roll tack once, unless it is an easy one', () => {
    const roll = { t: 0, held: true, fill: 0, done: false };
    for (const [level, flattens] of [
      ['hard', 1],
      ['easy', 0],
    ] as const) {
      const ai = makeAI('ai0', level, 1, 0);
      const st = { ...makeBoat(0, 0, 0), roll: level === 'easy' ? null : { ...roll } };
      let count = 0;
      for (let t = 0; t < 1; t += 1 / 60) {
        if (st.roll) st.roll.t = t;
        const inp = {} as { flatten?: boolean; rollAuto?: boolean };
        aiKinetics({ ai }, st, inp, ILCA, t);
        expect(inp.rollAuto).toBe(level === 'hard');
        if (!inp.flatten) continue;
        count++;
        // Stands in for the physics step, which would end the roll; a second flatten after this
        // would raise the count.
        st.roll!.done = true;
      }
      expect(count).toBe(flattens);
    }
  });
});

describe('keeping clear', () => {
  const nobody = () => null;
  function avoid(me: RuleBoat, others: RuleBoat[], start = false) {
    const ai = makeAI(me.id, 'hard', 1, 0);
    ai.hd = me.hdg;
    const st = { ...makeBoat(me.x, me.z, me.hdg, me.v), twa: me.twa };
    // Time is 10, the wind comes from 0 and the close-hauled angle is 45; the outcome is read from
    // the sailor's own fields.
    aiAvoid(ai, me, others, st, 10, 0, 45, nobody, start);
    return ai;
  }

  test('port tack bears away behind starboard, who sails on', () => {
    // Each boat makes about 1.4 m/s sideways, so the 24 m between them is gone after some 8.5 s.
    const port = view('a', -12, 0, 45);
    const starboard = view('b', 12, 0, 315);
    const { avoidId, avoidHd } = avoid(port, [starboard]);
    expect(avoidId).toBe('b');
    // On port tack a larger heading points further from the wind, so a positive difference means
    // bearing away.
    expect(angDiff(45, avoidHd!)).toBeGreaterThan(0);
    expect(avoid(starboard, [port]).avoidHd).toBeUndefined();
  });

  test('a swerve does not hit a third boat', () => {
    const port = view('a', -12, 0, 45);
    const alone = avoid(port, [view('b', 12, 0, 315)]).avoidHd!;
    // Sails parallel, about 3 m to leeward, just where bearing away would lead; hence the answer
    // must be no lower than the present course.
    const beside = view('c', -10, 2.6, 45);
    const { avoidHd } = avoid(port, [view('b', 12, 0, 315), beside]);
    expect(avoidHd).not.toBe(alone);
    expect(angDiff(45, avoidHd!)).toBeLessThanOrEqual(0);
  });

  test('on the line a windward boat brakes, and neighbours ignore each other', () => {
    const windward = view('a', 0, 0, 313);
    const leeward = view('b', -1.7, 1.7, 313);
    expect(avoid(windward, [leeward], true).brakeUntil).toBeUndefined();
    // Headings 300 and 318 converge by 18°, while the equal ones above keep their gap. The brake
    // lasts until 11, one second past the time of 10.
    const sagging = avoid(view('a', 0, 0, 300), [view('b', -1.7, 1.7, 318)], true);
    expect([sagging.avoidId, sagging.brakeUntil]).toEqual(['b', 11]);
  });
});
