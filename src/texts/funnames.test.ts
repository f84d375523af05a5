/*
 * Checks the made-up boat names from the table up to the choice of slots: first the shape of the
 * lists, then how `funName` reads a slot, then how `localFunSlots` shares the slots out over a
 * fleet. The functions keep no state between calls, so the tests can run in any order.
 */
import { expect, test } from 'vitest';
import { FUN_NAMES, funName, localFunSlots } from './funnames';

test('every language names the same 100 characters, each name short and unique', () => {
  for (const names of Object.values(FUN_NAMES)) {
    // A Set drops repeats, so two characters with the same name in one language would leave 99.
    // The 100 is also the modulus of the slot hash, and the tests below count on it.
    expect(new Set(names).size).toBe(100);
    // A name has 3 to 26 characters in two or three words with single spaces between. Digits are
    // kept out because `funName` adds the boat's number after the name, and a bar would mean a row
    // was split wrongly. A missing cell is caught too: it is tested as the one word "undefined",
    // which fails the second pattern.
    expect(names.filter((name) => !/^[^\d|]{3,26}$/.test(name) || !/^\S+( \S+){1,2}$/.test(name))).toEqual(
      [],
    );
  }
});

test('a slot reads in the asked language, numbered only beyond the lists', () => {
  expect(funName(0, null, 'lt')).toBe('Kapitonas Delfinas');
  // There is no list for 'de', so the English one answers, with the number after the name.
  expect(funName(0, 3, 'de')).toBe('Captain Dolphin 3');
  // A number of 0 counts as none, and `toString` is inherited by the object of lists without being
  // a language.
  expect(funName(0, 0, 'toString')).toBe('Captain Dolphin');
  // The last slot is 99, so 100 is one too far. The text '1' would find an entry if used as an
  // index, and is refused for its type.
  for (const bad of [100, -1, 2.5, '1', null]) expect(funName(bad, null, 'en')).toBe('');
});

test('a fleet gets distinct names on every device, whatever the order of its boats', () => {
  // Two boats more than there are names, so that the lists run out.
  const fleet = Array.from({ length: 102 }, (_, i) => `boat-${i}`);
  const slots = localFunSlots(fleet);
  // Reversing the fleet and naming one boat twice must change nothing, since the ids are made
  // unique and sorted by hash before slots are given.
  expect(localFunSlots([...fleet].reverse().concat('boat-7'))).toEqual(slots);
  const plain = [...slots.values()].filter((slot) => slot.n === null);
  expect(new Set(plain.map((slot) => slot.i)).size).toBe(100);
  // The number is the count of boats placed so far plus one: after 100 plain names come 101 and
  // 102. They read in that order because a Map keeps the order of insertion.
  expect([...slots.values()].filter((slot) => slot.n !== null).map((slot) => slot.n)).toEqual([101, 102]);
  // The published FNV-1a value of "foobar" is 0xbf9cf968.
  expect(localFunSlots(['foobar']).get('foobar')).toEqual({ i: 0xbf9cf968 % 100, n: null });
});
