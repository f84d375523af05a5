/*
 * Walks the probe through one or more moments of a site and checks the last answer. Each case
 * loads the modules afresh, but its moments share them, because what the relay did earlier can
 * decide between `closed` and `offline`.
 */
import { afterEach, expect, test, vi } from 'vitest';

/** What the site says of its relay, or how its line fails; and whether the relay itself can be reached. */
interface Moment {
  hello: { on: boolean } | number | 'no network';
  answers?: boolean;
}

const there: Moment = { hello: { on: true }, answers: true };

function be({ hello, answers = false }: Moment): void {
  vi.stubGlobal('navigator', { onLine: true });
  vi.stubGlobal('location', new URL('http://sail.test/race/'));
  vi.stubGlobal('fetch', async () => {
    if (hello === 'no network') throw new TypeError();
    return typeof hello === 'number' ? new Response('', { status: hello }) : Response.json(hello);
  });
  const Socket = class {
    onmessage?: (event: { data: string }) => void;
    onerror?: () => void;
    constructor() {
      // Waits a turn, since `firstWord` sets its handlers only after the constructor has returned.
      setTimeout(() => (answers ? this.onmessage!({ data: '{"t":"hi"}' }) : this.onerror!()));
    }
    close() {}
  };
  vi.stubGlobal('WebSocket', Socket);
}

afterEach(() => vi.unstubAllGlobals());

// A 502 reads like the 404, as no relay; only the earlier `open` turns it into `offline`.
test.each<[string, Moment[], string]>([
  ['has no relay', [{ hello: { on: false } }], 'closed'],
  ['knows nothing of a relay', [{ hello: 404 }], 'closed'],
  ['cannot be reached', [{ hello: 'no network' }], 'offline'],
  ['has a relay that cannot be reached', [{ hello: { on: true } }], 'offline'],
  ['lost its relay', [there, { hello: 502 }], 'offline'],
  ['was out of reach for a while', [there, { hello: 'no network' }, there], 'open'],
])('a site that %s', async (_, moments, openness) => {
  vi.resetModules();
  const { probe, forgetProbe } = await import('./probe');
  const { relayHello } = await import('./hello');
  let answer = '';
  for (const moment of moments) {
    be(moment);
    // After `forgetProbe` the next probe is content with the hello already kept, so that is asked
    // anew here.
    if (answer) await relayHello(true);
    forgetProbe();
    answer = await probe();
  }
  expect(answer).toBe(openness);
});
