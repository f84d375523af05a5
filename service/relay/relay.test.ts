/*
 * Runs a TestService and talks to it over HTTP, once about suggested places and once about saved
 * games. Both tests share the one service, its stored data and its clock, so the day that the
 * first test adds to the clock has already passed when the second signs its players in.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { TestService } from '../../tests/service';

let service: TestService;
beforeAll(async () => {
  service = await TestService.start();
});
afterAll(() => service.stop());

test('signed-in players suggest a place once, and a few a day', async () => {
  const sailor = await service.signIn('sailor');
  const suggest = async (name: string, as = sailor) => {
    const answer = await fetch(`${service.base}/race/api/suggest`, {
      method: 'POST',
      headers: { Authorization: `Bearer ${as}` },
      body: JSON.stringify({ name, type: 'lake', cc: 'LT', sail: true }),
    });
    return answer.status;
  };
  expect(await suggest('Galvė', 'nobody')).toBe(401);
  expect(await suggest('me@lake.example')).toBe(400);
  const names = ['Galvė', 'galvė', 'Plateliai', 'Sartai', 'Vištytis', 'Tauragnas', 'Lūšiai'];
  // The second name differs from the first only in case, so it gets 409 and uses up nothing; five
  // are stored before the seventh gets 429. The statuses go by the order of sending.
  expect(await Promise.all(names.map((name) => suggest(name)))).toEqual([200, 409, 200, 200, 200, 200, 429]);
  // A full day on, the earlier five no longer count towards the limit, so the name refused before
  // is accepted.
  service.now += 86_400_000;
  expect(await suggest('Lūšiai', await service.signIn('sailor'))).toBe(200);
});

test('a saved game is its player’s alone, and can be deleted', async () => {
  const ask = async (method: string, path: string, as: string, body?: object) => {
    const headers = { Authorization: `Bearer ${as}` };
    const answer = await fetch(`${service.base}/race/api/${path}`, {
      method,
      headers,
      body: JSON.stringify(body),
    });
    // A refusal comes back as its bare status number, which the expectations compare directly.
    return answer.ok ? answer.json() : answer.status;
  };
  const [sailor, coach] = [await service.signIn('sailor'), await service.signIn('coach')];
  const game = { v: 1, prefs: { ai: 3 }, ghosts: {} };
  expect(await ask('PUT', 'save', 'nobody', game)).toBe(401);
  expect(await ask('PUT', 'save', sailor, { v: 1, prefs: [] })).toBe(422);
  expect(await ask('PUT', 'save', sailor, { ...game, survey: 'x'.repeat(70_000) })).toBe(413);
  expect(await ask('PUT', 'save', sailor, game)).toEqual({ ok: true });
  expect(await ask('GET', 'save', 'nobody')).toBe(401);
  expect(await ask('POST', 'delete', 'nobody')).toBe(401);
  // The coach has saved nothing, yet deleting succeeds; the sailor's game must outlast it.
  expect(await ask('POST', 'delete', coach)).toEqual({ ok: true });
  expect(await ask('GET', 'save', coach)).toEqual({ blob: null });
  expect(await ask('GET', 'save', sailor)).toEqual({ blob: game });
  expect(await ask('GET', 'me', 'nobody')).toEqual({ signed: false });
  expect(await ask('GET', 'me', sailor)).toMatchObject({ signed: true, role: 'sailor' });
  await ask('POST', 'delete', sailor);
  expect(await ask('GET', 'save', sailor)).toEqual({ blob: null });
});
