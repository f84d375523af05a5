/*
 * Checks that `sessionUrl`, resolved against a page whose path starts with two slashes, stays on
 * that page's host and keeps `home`.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { sessionUrl } from './address';

afterEach(() => vi.unstubAllGlobals());

test('no path leads the links of a page to another host', () => {
  const page = new URL('https://club.example//evil.example/..%2f3dnew/?home=1');
  vi.stubGlobal('location', page);
  const { host, search } = new URL(sessionUrl('trakai'), page);
  expect([host, search]).toEqual(['club.example', '?home=1&session=trakai']);
});
