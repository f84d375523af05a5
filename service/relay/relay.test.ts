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
  expect(await Promise.all(names.map((name) => suggest(name)))).toEqual([200, 409, 200, 200, 200, 200, 429]);
  service.now += 86_400_000;
  expect(await suggest('Lūšiai', await service.signIn('sailor'))).toBe(200);
});
