/*
 * Follows a session's answers from the raw rows of the service to the boats, names and classes
 * that a viewer sees. `apiWith` answers from a plain table of paths and `rosterOf` sends rows
 * through the real `loadRoster`, so filtering, naming and colouring are tested together. Later
 * tests change a loaded entry in place and check that it can be put back. Globals stubbed for the
 * address or the language are removed after each test.
 */
import { afterEach, describe, expect, test, vi } from 'vitest';
import { FUN_NAMES } from '#texts/funnames';
import type { Api } from './api';
import { loadSessionMeta } from './meta';
import { applyDisplayName, loadRoster, mayEdit, phoneInfo } from './roster';
import { boatIdLabel, namesHidden, sailPrint } from './roster/boatnames';
import { applyType, restoreType, TYPE_CHOICES, typeKeyOf, typePatch } from './roster/boattypes';

function apiWith(answers: Record<string, unknown>): Api {
  const json = async (path: string) => {
    if (path in answers) return answers[path];
    // An unlisted path rejects, as a failed request would. That is how a test leaves out `/status`
    // or `/bounds`.
    throw new Error(`no ${path}`);
  };
  return { json } as unknown as Api;
}

/**
 * Ids follow the position, b0, b1 and so on, counted before any row is filtered out. A row's own
 * `boat_id` would win, being spread last.
 */
const rosterOf = (...boats: object[]) =>
  loadRoster(apiWith({ '/boats': { boats: boats.map((boat, i) => ({ boat_id: `b${i}`, ...boat })) } }));

afterEach(() => void vi.unstubAllGlobals());

test.each([[null], [{}], [{ boats: null }], [{ detail: 'Sign in to the Wi-Fi' }]])(
  'an answer such as %j is neither a session nor a fleet',
  async (answer) => {
    // `/status` is not listed either, but its failure is caught, so the SyntaxError comes from the
    // bounds having no times.
    const api = apiWith({ '/bounds': answer, '/boats': answer });
    await expect(loadSessionMeta(api)).rejects.toThrow(SyntaxError);
    await expect(loadRoster(api)).rejects.toThrow(SyntaxError);
  },
);

describe('when and where a session was', () => {
  test('is known without its status', async () => {
    const bounds = {
      first_fix_ms: 1000,
      stopped_at_ms: 9000,
      center: [21.1, 55.4],
      server_time_ms: Date.now() + 60_000,
      status: 'active',
      sail_end_ms: 8000,
    };
    const meta = await loadSessionMeta(apiWith({ '/bounds': bounds }));
    // With no last fix the end falls back to `stopped_at_ms`, ahead of the server's time. The
    // centre arrives as longitude, latitude and is swapped, and the status comes from the bounds.
    expect(meta).toMatchObject({
      start: 1000,
      end: 9000,
      center: [55.4, 21.1],
      name: '',
      status: 'active',
      lastFix: null,
    });
    expect(meta.cut.eff).toBe(8000);
    // The clock is read once here and again in the loader, so the skew can only be compared within
    // a tolerance.
    expect(Math.abs(meta.skew - 60_000)).toBeLessThan(1000);
    await expect(loadSessionMeta(apiWith({ '/status': {} }))).rejects.toThrow('no /bounds');
  });

  test('without a centre is the middle of its box', async () => {
    const geo = { min_lat: 50, max_lat: 52, min_lon: 20, max_lon: 21 };
    // The server's time is the only time given, so it serves as both start and end and keeps the
    // load from failing.
    expect((await loadSessionMeta(apiWith({ '/bounds': { geo, server_time_ms: 1000 } }))).center).toEqual([
      51, 20.5,
    ]);
  });
});

describe('the roster', () => {
  test('names a boat without giving away a phone or a sailor', async () => {
    const boats = await rosterOf(
      { display_name: 'quiet-harbour-17', sail_number: '755', sailor_name: 'Ann' },
      { boat_name: 'Blue Heron', crew_source: 'profile' },
      { boat_name: 'Blue Heron', crew_source: 'session', sail_number: 'LTU 7' },
      { display_name: 'LTU 7', sail_number: ' LTU 7 ' },
    );
    // A boat name with crew source `profile` is not shown, so the second boat falls back to its
    // id, while the same name from `session` is used. In the last row the sail number equals the
    // name and is left empty instead of being shown twice.
    expect(boats.map(({ name, sail }) => [name, sail])).toEqual([
      ['Nr 755', '755'],
      ['b1', ''],
      ['Blue Heron', 'LTU 7'],
      ['LTU 7', ''],
    ]);
    expect(['swe-41', 'quiet-harbour-17-pixel8', 'x1'].map(boatIdLabel)).toEqual([
      'SWE 41',
      'quiet-harbour-17',
      'x1',
    ]);
  });

  test('keeps hidden and removed boats out, and colours by their order', async () => {
    // One boat more than the palette's 16 colours, so the last one wraps round to the first
    // colour.
    const drawn = Array.from({ length: 17 }, () => ({}));
    const boats = await rosterOf(
      { state: 'removed' },
      { hidden: true, hidden_why: 'idle', display_name: 'Moored' },
      ...drawn,
    );
    expect(boats).toHaveLength(17);
    // Both the removed and the hidden boat are counted here, but only the hidden one is listed
    // below. Colours are dealt after both are dropped, so b2 gets the first.
    expect(boats.excluded).toBe(2);
    expect(boats.hiddenBoats).toEqual([{ id: 'b1', name: 'Moored', sail: '', why: 'idle', auto: false }]);
    expect([boats[0]!.color, boats[1]!.color, boats[16]!.color]).toEqual(['#e4572e', '#2e86de', '#e4572e']);
  });

  test('makes names up when this browser hides them, unless the service did', async () => {
    vi.stubGlobal('location', { search: '?names=fun' });
    const rows = [
      { display_name: 'Ann', sail_number: '7' },
      { display_name: 'Moored', hidden: true },
    ];
    const [boat] = await rosterOf(...rows);
    expect(FUN_NAMES.en).toContain(boat!.name);
    // The real sail number goes too, or it would still tell who is sailing.
    expect(boat!.sail).toBe('');
    // The list of hidden boats is built from the service's own names, whatever this browser is set
    // to.
    expect((await rosterOf(...rows)).hiddenBoats[0]!.name).toBe('Moored');

    // The address still asks for made-up names, but one row with a whole `fun_i` switches the
    // browser's own off for the whole fleet. So Ann keeps her name, and slot 100, which yields no
    // name, leaves Bo with his.
    const masked = await rosterOf(
      { fun_i: 3, fun_n: 2 },
      { display_name: 'Ann' },
      { fun_i: 100, display_name: 'Bo' },
    );
    expect(masked.map((entry) => entry.name)).toEqual([`${FUN_NAMES.en![3]} 2`, 'Ann', 'Bo']);
    expect(masked.map((entry) => entry.fun)).toEqual([{ i: 3, n: 2 }, null, null]);
  });

  test('names are hidden by the address, else by the stored settings', () => {
    const stored = (text: string | null) => ({ getItem: () => text });
    expect(namesHidden(stored('{"names":"fun"}'), '')).toBe(true);
    expect(namesHidden(stored('{"names":"fun"}'), '?names=real')).toBe(false);
    expect(namesHidden(null, '?names=fun')).toBe(true);
    // Broken JSON, nothing stored and no storage at all each count as not hidden.
    expect([namesHidden(stored('{'), ''), namesHidden(stored(null), ''), namesHidden(null, '')]).toEqual([
      false,
      false,
      false,
    ]);
  });

  test('class labels follow the language at each read', async () => {
    const [coach] = await rosterOf({ role: 'coach' });
    expect(coach!.cls).toBe('Coach boat');
    vi.stubGlobal('t', (english: string) => `<${english}>`);
    // The entry was loaded before `t` was stubbed: its label is worked out at each read, not
    // stored.
    expect(coach!.cls).toBe('<Coach boat>');
    expect(TYPE_CHOICES.map((choice) => choice.label)).toContain('<Mark>');
    // `Object.assign` goes through the setter, which drops the value.
    Object.assign(coach!, { cls: 'x' });
    expect(coach!.cls).toBe('<Coach boat>');
  });
});

test.each([
  ['Blue Heron', '', '', ''],
  ['Blue Heron 7', '', '', '7'],
  ['Hull-3', '', '', '3'],
  ['GBR 12', '', 'GBR', '12'],
  ['any', 'POL-2041', 'POL', '2041'],
  ['any', 'K-9', '', 'K-9'],
  ['any', '12a', '', '12A'],
  ['any', 'FRA123456', '', ''],
])('%s with sail "%s" prints "%s" "%s"', (name, sail, nation, number) => {
  // Without a sail number, the digits at the end of the name are printed. A single letter is no
  // nation, so K-9 stays whole, and FRA123456 prints nothing.
  expect(sailPrint({ name, sail })).toEqual({ nation, number });
});

test('a boat is renamed and retyped in place, and back', async () => {
  const [boat] = await rosterOf({
    role: 'coach',
    boat_type: 'motorboat',
    display_name: 'Rib',
    sail_number: '4',
  });
  expect(applyDisplayName(boat!, 'Tender')).toBe('Rib');
  expect(boat!.name).toBe('Tender');
  // An empty name clears the session name, and the default is worked out again from the sail
  // number.
  applyDisplayName(boat!, '');
  expect(boat!.name).toBe('Nr 4');

  const body = typePatch(boat!, 'committee');
  // The null clears the motorboat type on the server; leaving the field out would not mention it.
  expect(body).toEqual({ role: 'committee', boat_type: null });
  const before = applyType(boat!, { role: 'sailor', boat_type: 'ilca' });
  expect([boat!.model, typeKeyOf(boat!), boat!.cls]).toEqual(['ilca', 'ilca', 'ILCA']);
  // `applyType` hands back what it replaced, and only that brings the motorboat back.
  restoreType(boat!, before);
  expect([boat!.model, typeKeyOf(boat!)]).toEqual(['motorboat', 'coach']);

  // Null means there is nothing to send. Otherwise only the fields that change are in the patch.
  expect(typePatch({ role: 'sailor', boatType: 'optimist' }, 'optimist')).toBeNull();
  expect(typePatch({ role: 'sailor', boatType: null }, 'optimist')).toEqual({ boat_type: 'optimist' });
  expect(typePatch({ role: 'sailor', boatType: 'optimist' }, 'buoy')).toEqual({ role: 'buoy' });
});

test('a phone that said nothing has no report', () => {
  // A codename and a time alone do not make a report.
  expect(phoneInfo({ phone_identity: { codename: 'husky' }, last_t: '2025-07-05T09:00:00Z' })).toBeNull();
  // The empty `battery_pct` gives way to `hb_battery`. A `scr` of 0 is a real answer, false and
  // not null, and an unreadable time becomes null without losing the rest.
  expect(phoneInfo({ hb_battery: '81', battery_pct: '', scr: 0, last_t: 'soon' })).toMatchObject({
    battery: 81,
    scr: false,
    at: null,
  });
});

test('only a coach or admin whom the session lets edit may edit', () => {
  expect(mayEdit({ role: 'coach' }, { can_edit: true })).toBe(true);
  // Only a literal true grants editing; a truthy 1 does not.
  expect(mayEdit({ role: 'coach' }, { can_edit: 1 })).toBe(false);
  expect(mayEdit({ role: 'sailor' }, { can_edit: true })).toBe(false);
  expect(mayEdit(null, { can_edit: true })).toBe(false);
});
