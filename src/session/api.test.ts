/*
 * Checks where requests go, which headers they carry and how reads are shared, fail and time out.
 * A mock takes the place of fetch, so each test decides the answer and can look at the request.
 * The header source and client name are set through module functions and outlast a test, which
 * makes the order of the header tests matter.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { Api, apiBase, memberHeaders, replayAuth, setReplayAuth, setReplayClient } from './api';
import { SERVICE } from './api/deployment';

const server = vi.fn<typeof fetch>();

beforeEach(() => void vi.stubGlobal('fetch', server));

afterEach(() => {
  server.mockReset();
  vi.unstubAllGlobals();
  vi.useRealTimers();
  // Otherwise the client name of one test would add its X-Client header to the requests of the
  // next.
  setReplayClient('');
});

describe('the API origin', () => {
  // On this host the query may point to localhost but not to another site, while a page on
  // localhost may name an https origin too. An origin with a trailing slash is refused, and a host
  // that merely ends in the same letters gets no origin.
  const ours = `replay.${SERVICE.webDomain}`;
  test.each([
    ['localhost', '?api=http://127.0.0.1:9000', 'http://127.0.0.1:9000'],
    ['localhost', '?api=https://api.test', 'https://api.test'],
    ['localhost', '?api=https://api.test/', ''],
    ['localhost', '', ''],
    [ours, '', SERVICE.apiOrigin],
    [ours, '?api=http://localhost:9000', 'http://localhost:9000'],
    [ours, '?api=https://stranger.test', SERVICE.apiOrigin],
    [`not${SERVICE.webDomain}`, '', ''],
  ])('on %s with %s', (hostname, search, origin) => {
    vi.stubGlobal('location', { hostname, search });
    expect(apiBase()).toBe(origin);
  });
});

describe('read headers', () => {
  // No test has called setReplayAuth yet at this point, and afterEach does not undo such a call,
  // so the default source can only be seen here.
  test('by default come from the stored sign-in, else from the app', () => {
    const stored = new Map([['brisvane.utok', 'mine']]);
    vi.stubGlobal('localStorage', { getItem: (key: string) => stored.get(key) ?? null });
    vi.stubGlobal('location', { search: '?session=s1' });
    expect(replayAuth()).toEqual({ Authorization: 'Bearer mine' });

    stored.clear();
    // The userToken mock gives undefined at first, which leaves the token for the session named in
    // the query. Once it returns a value, that one wins.
    const bridge = { token: 'app', userToken: vi.fn(), replayToken: (sid: string) => `sailed-${sid}` };
    vi.stubGlobal('BrisvaneApp', bridge);
    expect(replayAuth()).toEqual({ 'X-Replay-Token': 'sailed-s1' });
    bridge.userToken.mockReturnValue('app');
    expect(replayAuth().Authorization).toBe('Bearer app');
  });

  test('follow the chosen source; a failing one gives none', () => {
    setReplayClient('race');
    setReplayAuth(() => ({ 'X-Share-Token': 'link' }));
    expect(replayAuth()).toEqual({ 'X-Share-Token': 'link', 'X-Client': 'race' });
    setReplayAuth(null);
    expect(replayAuth()).toEqual({ 'X-Client': 'race' });
    setReplayAuth(() => {
      throw new Error('no source');
    });
    // A source that throws costs the client name as well, unlike a source of null, which keeps it.
    expect(replayAuth()).toEqual({});
    expect(memberHeaders('', 's1')).toEqual({});
  });
});

describe('reading a session', () => {
  const api = () => new Api('http://localhost:9000', 'a/b');

  test('shares one read per path and sends no cookies', async () => {
    server.mockImplementation(async () => Response.json({ ok: true }));
    setReplayAuth(() => ({ Authorization: 'Bearer x' }));
    const client = api();
    // Both calls start before the first answer is in, so they must share the pending read; toBe
    // proves that they get the very same object.
    const [first, second] = await Promise.all([client.json('/boats?x=1'), client.json('/boats?x=1')]);
    expect(first).toBe(second);
    await client.json('/boats?x=1', { cache: false });
    // One fetch for the two shared calls and one for the call that bypasses the cache.
    expect(server).toHaveBeenCalledTimes(2);
    expect(server).toHaveBeenCalledWith(
      'http://localhost:9000/v1/sessions/a%2Fb/boats?x=1',
      expect.objectContaining({ credentials: 'omit', headers: { Authorization: 'Bearer x' } }),
    );
    expect([client.abs('https://cdn.test/a'), client.abs('/a')]).toEqual([
      'https://cdn.test/a',
      'http://localhost:9000/a',
    ]);
  });

  test('does not tell a stranger’s server who reads', async () => {
    server.mockImplementation(async () => Response.json({}));
    setReplayAuth(() => ({ Authorization: 'Bearer x', 'X-Share-Token': 'link' }));
    setReplayClient('race');
    await new Api('https://stranger.test', 's').json('/boats');
    // The sign-in and the share token are held back from this origin; only the client name goes
    // along.
    expect(server.mock.lastCall![1]!.headers).toEqual({ 'X-Client': 'race' });
  });

  test('forgets a failure and says why a reader is refused', async () => {
    const client = api();
    server.mockResolvedValueOnce(Response.json({ reason: 'members' }, { status: 403 }));
    await expect(client.json('/boats')).rejects.toMatchObject({
      message: '/boats: HTTP 403',
      status: 403,
      reason: 'members',
    });
    // A body that is not JSON must not hide the status: the reason is simply undefined.
    server.mockResolvedValueOnce(new Response('<html>', { status: 403 }));
    await expect(client.json('/boats')).rejects.toMatchObject({ status: 403, reason: undefined });
    // The same path is read again with caching on, so this answer can only arrive if the two
    // failures were not kept.
    server.mockResolvedValueOnce(Response.json([1]));
    await expect(client.json('/boats')).resolves.toEqual([1]);
  });

  test('gives up on a body that never ends, without a status', async () => {
    vi.useFakeTimers();
    server.mockImplementation(async (_url, init) => {
      // The response itself arrives at once and only its body hangs, so the time limit has to
      // cover reading the body too. Like a real fetch, the stream fails when the signal aborts.
      const body = new ReadableStream({
        start: (stream) => init?.signal?.addEventListener('abort', () => stream.error(new Error('aborted'))),
      });
      return new Response(body);
    });
    const read = api().json('/window', { timeoutMs: 50 });
    // Attached before the clock moves, so that the rejection already has a handler when it comes.
    const failed = expect(read).rejects.not.toHaveProperty('status');
    await vi.advanceTimersByTimeAsync(50);
    await failed;
  });
});
