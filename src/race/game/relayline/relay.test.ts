/*
 * Checks which relay address a page's query may choose, and how the clock picks its offset from
 * several answers.
 */
import { expect, test } from 'vitest';
import { RelayClock } from './clock';
import { relayUrl } from './url';

// Of these, only plain `ws` to this machine replaces the site's own relay; in the `@` row the host
// is really `evil.test`.
test.each([
  ['', 'wss://sail.test/race/ws'],
  ['?relay=ws://localhost:9000', 'ws://localhost:9000/race/ws'],
  ['?relay=ws://127.0.0.1/', 'ws://127.0.0.1/race/ws'],
  ['?relay=ws://127.0.0.1:1/race/ws', 'ws://127.0.0.1:1/race/ws'],
  ['?relay=ws://evil.test', 'wss://sail.test/race/ws'],
  ['?relay=ws://localhost@evil.test', 'wss://sail.test/race/ws'],
  ['?relay=wss://localhost', 'wss://sail.test/race/ws'],
])('the relay of a page with "%s" is %s', (search, url) => {
  expect(relayUrl({ protocol: 'https:', host: 'sail.test', search })).toBe(url);
});

test('the clock goes by the quickest of the last answers, and ignores those with impossible times', () => {
  const clock = new RelayClock();
  clock.take(100, 0, 90);
  clock.take(0, 0, 10_000);
  expect(clock.offset).toBeNull();
  // These give offsets of 1040, 1010 and 1080 for trips of 80, 40 and 40 ms; of two equal trips
  // the earlier wins.
  clock.take(0, 1080, 80);
  clock.take(100, 1130, 140);
  clock.take(200, 1300, 240);
  expect([clock.offset, clock.rtt]).toEqual([1010, 40]);
  // Eight newer answers push out all three, so the slower trip of 60 ms now counts.
  for (let i = 0; i < 8; i++) clock.take(0, 530, 60);
  expect([clock.offset, clock.rtt]).toEqual([500, 60]);
});
