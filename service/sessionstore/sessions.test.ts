/*
 * Drives the session routes through a running test service as a stranger, a sailor, a coach and an
 * admin, and checks lists, merging, stopping and deleting, hiding, and share links. The tests
 * share one service, so its state and its clock carry over from one to the next. That is why
 * several of them put back what they changed, and why their order matters.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { TestService } from '../../tests/service';

let service: TestService;
let coach: string;
let sailor: string;
let admin: string;
beforeAll(async () => {
  service = await TestService.start();
  [coach, sailor, admin] = await Promise.all([
    service.signIn('coach'),
    service.signIn('sailor'),
    service.signIn('admin'),
  ]);
});
afterAll(() => service.stop());

/**
 * Keeps the order of the answer, so `toEqual` on these ids also checks how a list is sorted.
 */
const ids = async (path: string, as?: string): Promise<string[]> =>
  (await service.read(path, { as })).sessions.map(({ id }: { id: string }) => id);
const statusOf = async (method: string, path: string, as?: string, body?: object) =>
  (await service.ask(method, path, { as, body })).status;

test('each reader’s lists: what is open, what is the club’s, and what an admin picks', async () => {
  const open = ['trakai-live', 'trakai-race', 'trakai-guests'];
  expect(await ids('/sessions')).toEqual(open);
  expect(await ids('/sessions?mine=1')).toEqual([]);
  const club = await ids('/my/sessions', sailor);
  expect(club).toContain('trakai-members');
  expect(club).not.toContain('trakai-guests');
  // Checks only that the coach sees at least what strangers and the sailor see; further sessions
  // and the order are left open.
  expect(await ids('/sessions', coach)).toEqual(expect.arrayContaining([...open, ...club]));

  // The query decodes to LAKE with a space on either side, so the search has to ignore case and
  // outer spaces.
  expect(await ids('/sessions?q=%20LAKE%20')).toEqual(['trakai-race']);
  expect(await ids('/sessions?from=2026-07-11&to=2026-07-12')).toEqual(['trakai-race']);
  // Skips one and takes one, which gives the second id of `open`.
  expect(await ids('/sessions?limit=1&offset=1')).toEqual(['trakai-race']);
  const sailed = await service.read('/boats/ltu-755/sessions?days=60&limit=200');
  expect(sailed.sessions.map((one: { session_id: string }) => one.session_id)).toEqual([
    'trakai-live',
    'trakai-race',
  ]);

  const filters = await service.read('/admin/session-filters', { as: admin });
  expect(filters.clubs).toContainEqual({ code: 'TOTORIS', sessions: 1 });
  const { user_id } = filters.owners.find((one: { email: string }) => one.email.startsWith('sailor'));
  // Filters narrow each other: TOTORIS has one session and this owner has some, but none is both.
  expect(await ids(`/sessions?owner=${user_id}&club=TOTORIS`, admin)).toEqual([]);
  expect(await ids(`/sessions?owner=${user_id}`, admin)).toContain('trakai-family');
  expect(await statusOf('GET', '/admin/session-filters', coach)).toBe(403);
});

test('the game’s lists name sessions to strangers, but no people', async () => {
  const person = {
    email: 'm@x',
    password: 'x',
    role: 'sailor',
    club_code: '',
    display_name: 'Midsummer',
  } as const;
  // Needs accounts of its own, hence a second service; `afterAll` stops only the shared one, so
  // this one is stopped in the test.
  const other = await TestService.start({ accounts: [person] });
  const { sessions } = await other.read('/sessions', { headers: { 'X-Client': 'race' } });
  await other.stop();
  expect(sessions.map(({ name, join_code }: Record<string, unknown>) => [name, join_code])).toEqual([
    ['Evening race, on the water now', null],
    ['Lake Galvė evening race', null],
    ['… cup', null],
  ]);
});

test('a merged session’s boats sail in the other one, and stay there when it is undone', async () => {
  const race = '/sessions/trakai-race';
  // Gives undefined while the boat is not in the race, which is how the test tells whether a merge
  // took effect.
  const lapwing = async () => (await service.read(`${race}/window?step=60`)).boats['ltu-140'];
  const merge = (into: string, as = coach) =>
    service.ask('POST', `/sessions/trakai-family/merge?into=${into}`, { as });
  // Renamed on the source before the merge, to show further down that edits come along with the
  // boat.
  await service.ask('PATCH', '/sessions/trakai-family/boats/ltu-140', {
    as: coach,
    body: { display_name: 'Peewit' },
  });
  const strays = async () =>
    (await service.read(`${race}/strays`, { as: coach })).strays.map(({ id }: { id: string }) => id);
  expect(await strays()).toEqual(['trakai-family', 'trakai-science']);
  expect((await merge('trakai-race', sailor)).status).toBe(403);
  expect((await merge('trakai-family')).status).toBe(422);
  // Both refusals above must have left the race untouched.
  expect(await lapwing()).toBeUndefined();

  expect((await merge('trakai-race')).status).toBe(200);
  // The family session is already inside the race, so a second host is refused.
  expect((await merge('trakai-members')).status).toBe(409);
  const track = await lapwing();
  expect(track.length).toBeGreaterThan(40);
  const { boats } = await service.read(`${race}/boats`);
  expect(boats.at(-1)).toMatchObject({ boat_id: 'ltu-140', display_name: 'Peewit' });
  expect(await ids('/sessions', coach)).not.toContain('trakai-family');
  // Once folded in, the family session no longer stands by itself and so is no stray either.
  expect(await strays()).toEqual(['trakai-science']);
  expect((await service.read(`${race}/merges`, { as: coach })).merges).toMatchObject([
    { id: 'trakai-family', boats: 1, by: 'Sample Coach', can_unmerge: true },
  ]);

  const undo = () => service.ask('POST', '/sessions/trakai-family/unmerge', { as: coach });
  // The array is filled from left to right, so the second undo starts after the first has ended.
  // It finds no open merge and answers false, still without an error.
  expect([(await undo()).body, (await undo()).body]).toEqual([{ ok: true }, { ok: false }]);
  expect(await ids('/sessions', coach)).toContain('trakai-family');
  // Undoing brings the family session back to the lists but does not pull the track out of the
  // race.
  expect(await lapwing()).toEqual(track);
});

test('sessions of different days merge in both directions, each fix at its own time', async () => {
  const training = '/sessions/trakai-members';
  const bounds = () => service.read(`${training}/bounds`, { as: coach });
  const before = await bounds();
  const guests = await service.read('/sessions/trakai-guests/bounds');
  const merge = (source: string, into: string) =>
    service.ask('POST', `/sessions/${source}/merge?into=${into}`, { as: admin });
  await merge('trakai-guests', 'trakai-members');
  // The guests sailed earlier: the start now comes from them, while the end is still the
  // training's own.
  expect(await bounds()).toMatchObject({
    first_fix_ms: guests.first_fix_ms,
    last_fix_ms: before.last_fix_ms,
  });
  // A window from t to t must hold exactly the one fix made at t. Asking at both ends shows that
  // neither session's fixes were shifted in time by the merge.
  for (const t of [guests.first_fix_ms, before.last_fix_ms]) {
    const { boats } = await service.read(`${training}/window?from=${t}&to=${t}&step=1`, { as: coach });
    expect(boats['ltu-755'].map(([at]: number[]) => at)).toEqual([t]);
  }

  // Folding the host into its former guest must not go round in circles.
  await service.ask('POST', '/sessions/trakai-guests/unmerge', { as: admin });
  // The unmerge above has to come first, or this would be a 409. The undone record from guests to
  // members stays beside the new one from members to guests, so the two point at each other.
  expect((await merge('trakai-members', 'trakai-guests')).status).toBe(200);
  expect(await service.read('/sessions/trakai-guests/bounds')).toMatchObject({
    first_fix_ms: guests.first_fix_ms,
    last_fix_ms: before.last_fix_ms,
  });
  // Later tests open this session by itself again.
  await service.ask('POST', `${training}/unmerge`, { as: admin });
});

test('a session is stopped, then deleted, and an admin brings it back', async () => {
  const live = '/sessions/trakai-latecomers';
  // Leaves out the first live session of the club and compares just those after it.
  const others = async () => (await ids('/club/BRISVANE/live')).slice(1);
  expect(await others()).toEqual(['trakai-latecomers']);
  // A session that is still live can't be deleted; the same call succeeds below, after the stop.
  expect(await statusOf('DELETE', live, coach)).toBe(409);
  expect(await statusOf('POST', '/session/trakai-live/stop', sailor)).toBe(403);
  // The sailor started this one.
  expect(await statusOf('POST', '/session/trakai-latecomers/stop', sailor)).toBe(200);
  const stopped = service.now;
  // Moves the clock on by a minute, so that `stopped_at_ms` can be told apart from the time of
  // reading.
  service.now += 60_000;
  expect(await service.read(`${live}/bounds`, { as: sailor })).toMatchObject({
    status: 'stopped',
    stopped_at_ms: stopped,
  });
  expect(await others()).toEqual([]);

  expect(await statusOf('DELETE', live, coach)).toBe(200);
  // For a coach a deleted session is gone at once, while an admin can still open it by its id
  // until the keeping time is over. It is missing from the admin's list all the same.
  expect(await statusOf('GET', `${live}/boats`, coach)).toBe(404);
  expect(await statusOf('GET', `${live}/boats`, admin)).toBe(200);
  expect(await ids('/sessions', admin)).not.toContain('trakai-latecomers');
  // Restoring is refused by role: the coach may delete, but not bring back.
  expect(await statusOf('DELETE', '/sessions/trakai-members?restore=1', coach)).toBe(403);
  expect(await statusOf('DELETE', `${live}?restore=1`, admin)).toBe(200);
  expect(await ids('/sessions', coach)).toContain('trakai-latecomers');
});

test('hiding a session marks it in the lists and takes nothing away', async () => {
  const row = async () =>
    (await service.read('/sessions')).sessions.find(({ id }: { id: string }) => id === 'trakai-race');
  const hide = (hidden: boolean, as: string) =>
    statusOf('POST', '/sessions/trakai-race/list-visibility', as, { hidden });
  expect(await hide(true, sailor)).toBe(403);
  expect(await hide(true, coach)).toBe(200);
  // Read without signing in: the row is still in the public list and only carries the mark.
  expect((await row()).hidden).toBe(true);
  await hide(false, coach);
  expect((await row()).hidden).toBe(false);
});

test('a share link opens its session with made-up names until they are revealed, and not once it is revoked', async () => {
  const links = '/sessions/trakai-members/share-links';
  expect(await statusOf('POST', links, sailor)).toBe(403);
  const made = await service.ask('POST', links, { as: coach, headers: { Origin: 'https://sail.example' } });
  const { id, url } = made.body;
  // The link's host follows the Origin header sent above. The token is 18 random bytes in
  // base64url: 18 × 8 / 6 = 24 characters, with no padding.
  expect(url).toMatch(/^https:\/\/sail\.example\/3dnew\/\?share=.{24}$/);
  const token = new URL(url).searchParams.get('share')!;
  const guest = { headers: { 'X-Share-Token': token } };
  const name = async () =>
    (await service.read('/sessions/trakai-members/boats', guest)).boats[0].display_name;

  expect(await service.read(`/share/${token}`)).toEqual({
    session_id: 'trakai-members',
    reveal_names: false,
    contact: { coach: 'Sample Coach', club: 'BRISVANE' },
  });
  expect(await name()).toBeUndefined();
  // Sending the share token along takes the coach's right to make links away for that call.
  expect((await service.ask('POST', links, { as: coach, ...guest })).status).toBe(403);

  await service.ask('PUT', `${links}/settings`, { as: coach, body: { reveal_names: true } });
  await service.ask('PUT', '/auth/profile', { as: coach, body: { share_email_on_replays: true } });
  expect(await name()).toBe('Seagull');
  expect((await service.read(`/share/${token}`)).contact.email).toBe('coach@ventrello.example');

  const list = await service.read(links, { as: coach });
  // The token is shown once, when the link is made; the list knows links by id.
  expect(JSON.stringify(list)).not.toContain(token);
  expect(list).toMatchObject({ reveal_names: true, race_public: false });
  // The id is real but belongs to another session, so it counts as unknown there.
  expect(await statusOf('DELETE', `/sessions/trakai-race/share-links/${id}`, coach)).toBe(404);
  expect(await statusOf('DELETE', `${links}/${id}`, coach)).toBe(200);
  expect(await statusOf('GET', `/share/${token}`)).toBe(410);
  // The token stops opening the session too, not just its own `/share` page.
  await expect(name()).rejects.toThrow('share_revoked');
});
