/*
 * Orders trouble from a running service over `/_faults` and checks what a caller of one route then
 * meets. One service lasts the whole test, so an order has to be used up or taken back before the
 * next.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { Api } from '#session/api';
import { loadRoster } from '#session/roster';
import { TestService } from '../tests/service';

let service: TestService;
beforeAll(async () => {
  service = await TestService.start({ faults: true });
});
afterAll(() => service.stop());

test('trouble comes as ordered, as often as ordered', async () => {
  const order = (fault: object) =>
    service.ask('POST', '/_faults', { body: { match: 'race/boats', ...fault } });
  const boats = () => fetch(`${service.base}/v1/sessions/trakai-race/boats`);

  await order({ kind: 'status', status: 401, reason: 'why', times: 2 });
  expect(await (await boats()).json()).toMatchObject({ reason: 'why' });
  // `times: 2` covers the request above and this one; the second strike drops the order, so the
  // third is answered 200.
  expect((await boats()).status).toBe(401);
  expect((await boats()).status).toBe(200);

  await order({ kind: 'malformed', times: 1 });
  await expect((await boats()).json()).rejects.toThrow();
  await order({ kind: 'stall', ms: 300, times: 1 });
  const asked = performance.now();
  await boats();
  expect(performance.now() - asked).toBeGreaterThan(290);

  // Pages have to stand rows whose values are missing or absurd.
  await order({ kind: 'absurd' });
  const roster = await loadRoster(new Api(service.base, 'trakai-race'));
  expect(roster.length).toBeGreaterThan(10);
  // Ordered without `times`, it would outlast the test's requests unless taken back.
  await service.ask('DELETE', '/_faults');
  expect((await boats()).status).toBe(200);
});
