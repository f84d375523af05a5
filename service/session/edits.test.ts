/*
 * Sends edits to one running service as different readers, then reads the session back to see what
 * was kept. The service and the coach's sign-in are made once and shared, so whatever a test
 * writes is still there for the tests after it. They stay apart by editing different boats, by
 * taking the session's cut back and by undoing the wind until nothing is left. Keep that up when
 * adding a test, or later expectations about bounds and rows will shift.
 */
import { readFile } from 'node:fs/promises';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { TestService } from '../../tests/service';

let service: TestService;
let coach: string;
beforeAll(async () => {
  service = await TestService.start({ faults: true });
  coach = await service.signIn('coach');
});
afterAll(() => service.stop());

const session = '/sessions/trakai-race';
/**
 * Reads the roster anew on each call, so it shows the state after the latest edit; an unknown boat
 * gives undefined.
 */
const rowOf = async (boat: string) =>
  (await service.read(`${session}/boats`)).boats.find((row: { boat_id: string }) => row.boat_id === boat);

test('only an editor of the session may write', async () => {
  const sailor = await service.signIn('sailor');
  const rename = (as?: string) =>
    service.ask('PATCH', `${session}/boats/ltu-755`, { as, body: { display_name: 'Mine' } });
  // No token and an unknown token both count as not signed in (401), while a known sailor who
  // lacks the right gets 403.
  expect((await rename()).status).toBe(401);
  expect((await rename('made-up-token')).status).toBe(401);
  expect((await rename(sailor)).status).toBe(403);
  expect(await service.read(`${session}/access`, { as: sailor })).toEqual({ can_edit: false });
  expect(await service.read(`${session}/access`, { as: coach })).toEqual({ can_edit: true });
  expect((await rowOf('ltu-755')).display_name).toBe('Seagull');
});

test('edits of a boat last over a restart, and so does the sign-in', async () => {
  const patch = (body: object) => service.ask('PATCH', `${session}/boats/ltu-640`, { as: coach, body });
  await patch({ display_name: 'Grey Heron' });
  await patch({ role: 'coach', boat_type: 'motorboat' });
  await patch({ hidden: true });
  // The three patches touch different fields, so the row read after the restart also shows that a
  // later patch keeps what earlier ones set.
  await service.restart();
  expect(await rowOf('ltu-640')).toMatchObject({
    display_name: 'Grey Heron',
    role: 'coach',
    boat_type: 'motorboat',
    hidden: true,
  });
  // Hiding takes the boat out of the tracks but not out of the roster, where an editor can still
  // find it.
  expect((await service.read(`${session}/window`)).boats['ltu-640']).toBeUndefined();
  // The token was issued before the restart, so this patch works only if the sign-in outlived it.
  // An empty name takes the given name away, and the row then shows null.
  await patch({ hidden: false, display_name: '' });
  expect((await rowOf('ltu-640')).display_name).toBeNull();
});

test('a cut hides what lies outside it everywhere, and a boat may have its own', async () => {
  const { first_fix_ms: first } = await service.read(`${session}/bounds`);
  const put = (route: string, body: object) => service.ask('PUT', `${session}/${route}`, { as: coach, body });
  // The cut keeps the twenty minutes from minute 10 to minute 30 after the first fix.
  const [start, end] = [first + 600_000, first + 1_800_000];
  await put('sail-end', { sail_end_ms: end });
  await put('sail-start', { sail_start_ms: start });
  await service.ask('PATCH', `${session}/boats/ltu-755`, { as: coach, body: { sail_end_ms: end - 60_000 } });

  expect(await service.read(`${session}/bounds`)).toMatchObject({ first_fix_ms: start, last_fix_ms: end });
  // The boat set only its end, one minute before the common one; its start still comes from the
  // session, hence `sail_start_own: false`.
  expect(await rowOf('ltu-755')).toMatchObject({ sail_end_eff_ms: end - 60_000, sail_start_own: false });
  const { boats } = await service.read(`${session}/window?step=1`);
  // The end itself belongs to the cut: at one point a second, the last point lies exactly on it.
  expect(boats['ltu-755'].at(-1)[0]).toBe(end - 60_000);
  expect(boats['ltu-812'].at(-1)[0]).toBe(end);
  const bins = await service.read(`${session}/activity?bins=150`);
  expect(bins).toMatchObject({ from_ms: start, to_ms: end });

  // Start and end at the same moment are refused too, since nothing would be left between them.
  const crossed = await put('sail-start', { sail_start_ms: end });
  expect(crossed).toMatchObject({ status: 422, body: { detail: 'Sailing has to start before it ends.' } });
  await put('sail-end', { sail_end_ms: null });
  await put('sail-start', { sail_start_ms: null });
  // The whole 44 min 59 s are back, although ltu-755 keeps its own end at minute 29: bounds span
  // the whole fleet, and others sail on to the last fix.
  expect((await service.read(`${session}/bounds`)).last_fix_ms).toBe(first + 2_699_000);
});

test('an end that was found automatically can be taken back', async () => {
  expect(await rowOf('ltu-919')).toMatchObject({ sail_end_source: 'auto', sail_end_why: expect.any(String) });
  // Null is a value here, not a missing field: it is stored as the boat's own edit and stands
  // against the end that was found.
  await service.ask('PATCH', `${session}/boats/ltu-919`, { as: coach, body: { sail_end_ms: null } });
  const row = await rowOf('ltu-919');
  expect(row.sail_end_eff_ms).toBeNull();
  expect(row.sail_end_source).toBeUndefined();
});

test('wind and current set by hand, taken back and undone', async () => {
  const post = async (body: object, route = 'wind-manual') =>
    (await service.ask('POST', `${session}/${route}`, { as: coach, body })).body;
  await post({ from_ms: null, twd: 200, mps: 5, cur_dir: 90, cur_mps: 0.2 });
  await post({ from_ms: 9000, twd: 210 });
  const replaced = await post({ from_ms: 5000, twd: 220 });
  // What was set for later gives way; the current stays.
  expect(replaced.entries).toEqual([
    { from_ms: null, twd: 200, mps: 5, cur_dir: 90, cur_mps: 0.2 },
    { from_ms: 5000, twd: 220 },
  ]);
  // The entry from 5000 is in force at 7000, so it goes as a whole and is not cut short at 7000.
  const cleared = await post({ clear: ['wind'], from_ms: 7000 });
  expect(cleared.entries).toEqual([{ from_ms: null, twd: 200, mps: 5, cur_dir: 90, cur_mps: 0.2 }]);
  expect((await post({}, 'wind-manual/undo')).entries).toEqual(replaced.entries);
  // Four changes were made and one is already undone. These three step back through the entry at
  // 9000 and the first entry alone to the empty list, so the next undo finds nothing.
  for (let i = 0; i < 3; i++) await post({}, 'wind-manual/undo');
  expect(await post({}, 'wind-manual/undo')).toEqual({ ok: false, entries: [], can_undo: false });
});

// `raw` gives the text of the body as it stands, which a broken JSON needs. In an object literal
// `__proto__: null` sets the prototype and adds no field, so `owner` is the only field there. The
// name has 61 characters, one more than allowed.
test.each([
  ['a field of the wrong type', { body: { hidden: 'yes' } }, 422],
  ['a role that there is not', { body: { role: 'admiral' } }, 422],
  ['a field that there is not', { body: { __proto__: null, owner: 'me' } }, 422],
  ['a name that never ends', { body: { display_name: 'x'.repeat(61) } }, 422],
  ['no JSON', { raw: '{"hidden":' }, 400],
  ['a list', { body: [] }, 422],
  ['a huge body', { raw: JSON.stringify({ display_name: 'x'.repeat(9_000_000) }) }, 413],
])('%s is refused and changes nothing', async (_what, sent, status) => {
  // Comparing the stored text, not parsed values, also catches a change that no route would show.
  const before = await readFile(`${service.storeDir}/state.json`, 'utf8');
  const answer = await service.ask('PATCH', `${session}/boats/ltu-812`, { as: coach, ...sent });
  expect(answer.status).toBe(status);
  expect(await readFile(`${service.storeDir}/state.json`, 'utf8')).toBe(before);
});
