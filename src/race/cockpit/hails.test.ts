/*
 * Checks which hails reach the player and in what words. `listen` puts a real `Hails` on a fake
 * screen that records bubbles and toasts in one list, so their order is tested too. The last test
 * calls `messageOf` directly, where null means silence and undefined leaves the event to others.
 */
import { expect, test } from 'vitest';
import { Race } from '#race/sim/race';
import type { RaceEvent } from '#race/sim/types';
import { openWater } from '#race/sim/watermap';
import { Hails } from './hails/hails';
import { messageOf } from './hails/messages';

/** Hails without sound; what the player sees of them. */
function listen() {
  // `see` empties the list, so each expectation covers only what came since the last look.
  const seen: string[] = [];
  const hails = new Hails({
    world: { bubble: (id: string, text: string) => seen.push(`${id} ${text}`) } as never,
    sound: { on: false },
    toast: (text) => seen.push(text),
  });
  return { hails, see: () => seen.splice(0) };
}

test('ten boats at a mark: only two hails show at a time, and the player’s own always', () => {
  // ai0 and ai1 fill both places until 3200 and 3201, so ai2 to ai8 are turned away. The player's
  // protest bypasses that limit. The muted notice comes once, at the first call that should sound.
  const { hails, see } = listen();
  for (let i = 0; i < 9; i++) hails.hear(`ai${i}`, i ? 'up' : 'room', 1000 + i);
  hails.shout('protest');
  const muted = 'Sound is off — tap 🔇 to hear hails.';
  expect(see()).toEqual(['ai0 Room!', muted, 'ai1 Up! Up!', 'me Protest!']);
  // At 3200 the hail of ai0 has just ended, as an end equal to now counts as over, which frees one
  // place.
  hails.hear('ai5', 'hold', 3200);
  expect(see()).toEqual(['ai5 Hold your course!']);
});

test('of all that answer a hail, the nearest boat has the last word', () => {
  const { hails, see } = listen();
  const race = new Race({ venue: 'trakai', map: openWater(600), seed: 7, nAI: 9 });
  const [me, ...others] = race.boats;
  // Distances run 5, 4, 3, 2, 1, 2, 3, 4, 5 m, so index 4 is nearest and later, farther answers
  // must not replace it.
  others.forEach(({ st }, i) => {
    Object.assign(st, { x: me!.st.x + 1 + Math.abs(i - 4), z: me!.st.z });
  });
  race.drain();
  race.hail('room');
  const replies = race.drain();
  expect(replies.length).toBeGreaterThan(4);
  for (const reply of replies) hails.reply(reply, race);
  expect(see().at(-1)).toMatch(new RegExp(`^${others[4]!.sail}: `));
  // Without a boat the distance counts as 0 m, so this answer gets through whatever came before.
  hails.reply({ kind: 'hailReply', t: 5, id: null, mine: false, reply: 'reply_nobody' }, race);
  expect(see()).toEqual(['Nobody near enough to hear you.']);
});

test('what events say', () => {
  const told = (event: Partial<RaceEvent>, isSailor = true) => {
    const message = messageOf({ t: 0, id: 'me', mine: true, kind: 'tack', ...event }, isSailor);
    // Keeps the words before the first bracket, dash, exclamation mark or full stop; null and
    // undefined pass through unchanged.
    return message && [message.text.split(/ \(| — |!|\./)[0], message.look];
  };
  const roll = (q: number) => told({ kind: 'rollTack', q });
  // Both limits are exclusive: 0.7 is still the middling grade and 0.25 already the late one.
  expect([roll(0.71), roll(0.7), roll(0.25)]).toEqual([
    ['Roll tack', 'good'],
    ['Roll tack', 'good'],
    ['Flattened late', ''],
  ]);
  expect(told({ kind: 'spinUp' })).toEqual(['Spinnaker up', undefined]);
  expect(messageOf({ kind: 'foul', rule: 'kinetics', t: 0, id: 'me', mine: true }, true)?.text).toContain(
    '(pumping)',
  );
  expect(told({ kind: 'tack' })).toBeNull();
  const unknown = [
    told({ kind: 'foul', rule: 'port' }),
    told({ kind: 'started' }),
    told({ kind: 'capsize', mine: false }),
  ];
  expect(unknown).toEqual([undefined, undefined, undefined]);
  expect(told({ kind: 'gybe', mine: false })).toBeNull();
});
