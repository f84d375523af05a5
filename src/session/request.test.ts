/*
 * Pins down which addresses receive the sign-in headers and how the body of a successful answer is
 * read. The address cases run against a stubbed page location, which is removed after each test.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { SERVICE } from './api/deployment';
import { headersFor, successOf } from './request';

afterEach(() => void vi.unstubAllGlobals());

test.each([
  ['/v1/sessions', true],
  ['https://club.test/v1/sessions', true],
  ['https://club.test:8443/v1/sessions', false],
  ['//stranger.test/v1', false],
  ['http://127.0.0.1:9000/v1', true],
  ['http://localhost:9000/v1', true],
  ['http://localhost.stranger.test/v1', false],
  ['http://localhost:80@stranger.test/v1', false],
  [`${SERVICE.apiOrigin}/v1`, true],
  [`https://media.${SERVICE.webDomain}/clip`, true],
  [`http://media.${SERVICE.webDomain}/clip`, false],
  [`https://not${SERVICE.webDomain}/v1`, false],
  [`${SERVICE.apiOrigin}.stranger.test/v1`, false],
])('on club.test, %s may know who asks: %s', (address, trusted) => {
  vi.stubGlobal('location', new URL('https://club.test/3dnew/?session=s'));
  const signed = {
    authorization: 'Bearer x',
    'X-Replay-Token': 'sailed',
    'X-Share-Token': 'link',
    Accept: '*/*',
  };
  // Credential names match in any letter case; `Accept` is always kept.
  expect(headersFor(address, signed)).toEqual(trusted ? signed : { Accept: '*/*' });
});

test('a success is what the service says, with or without words, and no page in its place', async () => {
  expect(await successOf(Response.json({ ok: true }))).toEqual({ ok: true });
  expect(await successOf(Response.json(null))).toBeNull();
  for (const body of [null, '', 'OK']) expect(await successOf(new Response(body))).toBeNull();
  // The leading line break shows that the text is trimmed before its first character is tested.
  await expect(successOf(new Response('\n<!doctype html><title>Harbour Wi-Fi</title>'))).rejects.toThrow();
});
