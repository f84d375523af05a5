/*
 * Checks which controls a boat gets, and what the named actions do to it. The first group compares
 * the lists from `controlsOf`. The second runs `act` on a real `Race` without AI boats, with stubs
 * in place of the page. `board` sets that up anew for each case, and its `press` hands back the
 * messages, so a test can compare what was told with what changed in `race.input` or
 * `race.pulses`.
 */
import { describe, expect, test } from 'vitest';
import { CLASS_IDS, classOf } from '#race/sim/classes';
import { Race } from '#race/sim/race';
import type { Assist, ClassId } from '#race/sim/types';
import { openWater } from '#race/sim/watermap';
import { act } from './rail/actions';
import { controlsOf } from './rail/controls';

describe('each class has its controls', () => {
  test.each<[ClassId, easy: string, sailor: string]>([
    ['optimist', 'bail right', 'pump bail right board flatSail'],
    ['ilca', 'right', 'pump right board dep'],
    ['platu', 'reef', 'pump reef'],
  ])('%s', (id, easy, sailor) => {
    const own = (isSailor: boolean) => {
      // With these flags, assist comes first and hail and phone last for each class. Cutting them
      // off leaves what depends on the boat: an easy Optimist has assist, bail, right, hail,
      // phone, which gives "bail right".
      const all = controlsOf({ cls: classOf(id), sailor: isSailor, isLive: false, hasPhone: true });
      expect([all[0], ...all.slice(-2)]).toEqual(['assist', 'hail', 'phone']);
      return all.slice(1, -2).join(' ');
    };
    expect([own(false), own(true)]).toEqual([easy, sailor]);
  });

  test('a live race has signals instead of hails, and a phone may be missing', () => {
    const cls = classOf(CLASS_IDS[0]);
    const controls = controlsOf({ cls, sailor: false, isLive: true, hasPhone: false });
    expect(controls).not.toContain('hail');
    expect(controls).not.toContain('phone');
  });
});

/** A boat to try keys and buttons on; `press` returns what the player was told. */
function board(cls: ClassId, assist: Assist) {
  const race = new Race({ venue: 'trakai', map: openWater(600), seed: 7, cls, assist, nAI: 0 });
  const said: string[] = [];
  const nothing = () => {};
  // The cast hides that the other members are absent: an action that starts to use one needs it
  // added here.
  const world = { crewAct: nothing, lookLock: () => true } as unknown as Parameters<typeof act>[1]['world'];
  const helm = {
    race,
    sailor: assist === 'sailor',
    world,
    toast: (text: string) => said.push(text),
    hail: (kind: string) => said.push(kind),
    togglePhone: nothing,
  };
  const press = (...names: string[]) => {
    // True means only that the name is known. An action that the boat refuses returns true as
    // well, so refusals can be pressed here, too.
    for (const name of names) expect(act(name, helm)).toBe(true);
    // Empties the list as it returns it, so the next press reports its own messages alone.
    return said.splice(0);
  };
  return { race, helm, press };
}

describe('keys and buttons', () => {
  test('what a boat or its sailor cannot do is left undone', () => {
    for (const [cls, assist, names] of [
      ['optimist', 'easy', ['pump', 'board', 'flatten', 'bailTap', 'reef', 'rightTap', 'depUp']],
      ['ilca', 'sailor', ['reef', 'rightTap', 'bailTap']],
      ['platu', 'sailor', ['board', 'depUp', 'bailTap']],
    ] as const) {
      const { race, press } = board(cls, assist);
      // A copy, because actions write to `race.input` in place; the object itself would always
      // equal itself.
      const before = { ...race.input };
      expect([press(...names), race.input]).toEqual([[], before]);
    }
    const { helm } = board('ilca', 'sailor');
    // Every object literal inherits `toString`, so this name would be found if `act` looked beyond
    // the table's own keys.
    expect(['cam', 'toString', ''].map((name) => act(name, helm))).toEqual([false, false, false]);
  });

  test('reef is a reef on a keelboat, and a flat sail on an Optimist', () => {
    const keelboat = board('platu', 'easy');
    keelboat.press('reef');
    expect(keelboat.race.input).toMatchObject({ reef: true, depower: 0 });
    const { race, press } = board('optimist', 'sailor');
    expect(press('reef')[0]).toContain('flattened');
    expect(race.input).toMatchObject({ reef: false, depower: 1 });
    expect(press('flatSail')[0]).toContain('Full sail');
  });

  test('the sail is flattened in quarters, between none and all', () => {
    const { race, press } = board('ilca', 'sailor');
    press('depDown');
    expect(race.input.depower).toBe(0);
    // From 0, four steps of 0.25 reach 1, and the fifth is clamped there but still tells its
    // value. Hence 100 % twice.
    expect(press('depUp', 'depUp', 'depUp', 'depUp', 'depUp').slice(-2)).toEqual([
      'Depower 100 %',
      'Depower 100 %',
    ]);
  });

  test('a scoop tells what it leaves, and a capsized boat is not bailed', () => {
    const { race, press } = board('optimist', 'sailor');
    race.me.st.water = 0.5;
    const left = Math.round(100 * (0.5 - race.cls.water!.tap));
    expect([press('bailTap'), [...race.pulses]]).toEqual([[`Scoop! Water ${left} %`], ['bail']]);
    race.me.st.capsized = 1;
    // Without this, the bail from the first scoop would still be in the set.
    race.pulses.clear();
    expect([press('bailTap', 'rightTap'), [...race.pulses]]).toEqual([[], ['right']]);
  });
});
