/*
 * Checks the pure functions that turn server rows into cuts, word a cut's line and popups, refuse
 * an impossible cut and build request bodies. The tests share no state, and times shown to a
 * reader go in as ready strings. Expected texts are the English sentences themselves, so a
 * rewording has to be made here too.
 */
import { expect, test } from 'vitest';
import {
  cutBody,
  cutConfirm,
  cutGuard,
  cutLine,
  cutOf,
  resetConfirm,
  sessionCutOf,
  startOf,
  startSupported,
  startUnsupported,
} from './cuts';

test('cuts are read from rows and bounds', () => {
  // A numeric string counts as a time, while a reason that is not a string, here 7, becomes empty.
  expect(
    cutOf({ sail_end_ms: null, sail_end_eff_ms: '5000', sail_end_source: 'auto', sail_end_why: 7 }),
  ).toEqual({
    own: null,
    eff: 5000,
    auto: true,
    why: '',
  });
  expect(cutOf(null)).toEqual({ own: null, eff: null, auto: false, why: '' });
  // Bounds carry no effective time, so the session's own end serves as both.
  expect(sessionCutOf({ sail_end_ms: 9000 })).toMatchObject({ own: 9000, eff: 9000 });
  expect(startOf({ sail_start_ms: 3000, sail_start_own: false })).toEqual({ own: null, eff: 3000 });
  expect(startOf({})).toBeNull();
  expect([startSupported([{}, { sail_start_ms: null }]), startSupported([{}]), startSupported([])]).toEqual([
    true,
    false,
    false,
  ]);
});

test('a boat under the session’s automatic cut leaves the reset to the session', () => {
  const cut = { own: null, eff: 5000, auto: true, why: 'ashore' };
  // Own is null, so the automatic cut is the session's and the reason stays out of the boat's
  // line.
  expect(cutLine(cut, '12:00', { boat: true })).toEqual({
    text: 'Sailing ends 12:00 (the whole session’s)',
    reset: false,
  });
  expect(cutLine({ ...cut, own: 5000 }, '12:00')).toEqual({
    text: 'Trimmed automatically at 12:00 — ashore',
    reset: true,
  });
  expect(cutLine({ ...cut, eff: null }, '')).toBeNull();
});

test('popups name whom they concern', () => {
  expect(cutConfirm('12:00', null).body[0]).toContain('hidden for all boats');
  expect(cutConfirm('12:00', 'Heron').body).toHaveLength(2);
  expect(resetConfirm('12:00', 'Heron', { sessionCut: '13:00' }).body).toEqual([
    'Heron follows the whole session’s end (13:00) again.',
  ]);
  expect(resetConfirm('12:00', 'Heron').body).toEqual(['Everything Heron recorded after 12:00 shows again.']);
});

test('a cut must leave some sailing', () => {
  const cuts = { start: 1000, end: 5000 };
  expect(cutGuard('start', 5000, cuts)).toContain('(5000)');
  expect(cutGuard('end', 1000, cuts, () => '12:00')).toContain('(12:00)');
  // Equality is refused above, so 4999 and 1001 are the closest moments allowed; with no cut in
  // force even 0 passes.
  expect([cutGuard('start', 4999, cuts), cutGuard('end', 1001, cuts), cutGuard('end', 0, {})]).toEqual([
    null,
    null,
    null,
  ]);
  // 1500 ms rounds to the whole second 2000.
  expect([cutBody(1500), cutBody(null)]).toEqual([{ sail_end_ms: 2000 }, { sail_end_ms: null }]);
});

test('a server without start cuts is told from a refused time', () => {
  expect(startUnsupported(422, 'Unknown field sail_start_ms')).toBe(true);
  expect(startUnsupported(405)).toBe(true);
  expect(startUnsupported(422, 'The start lies after the end')).toBe(false);
  expect(startUnsupported(500)).toBe(false);
});
