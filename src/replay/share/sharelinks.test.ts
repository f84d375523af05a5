/*
 * Runs `ShareLinks` against a started test service, so that results can be checked both in what
 * the section shows or says and in what the service holds. Faults ordered from the service make
 * chosen requests slow or fail. The tests share one service, sign-in and session, so the number of
 * links is compared with an earlier count; faults, stubs and the clipboard are reset around each
 * test.
 */
import { afterAll, afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { TestService } from '../../../tests/service';
import { liveLinks, ShareLinks } from './sharelinks';

let service: TestService;
let coach: string;
beforeAll(async () => {
  service = await TestService.start({ faults: true });
  coach = await service.signIn('coach');
});
afterAll(() => service.stop());

const clipboard: string[] = [];
beforeEach(() => {
  clipboard.length = 0;
  vi.stubGlobal('navigator', { clipboard: { writeText: async (text: string) => clipboard.push(text) } });
});
afterEach(async () => {
  vi.unstubAllGlobals();
  await service.ask('DELETE', '/_faults');
});

/**
 * One request uses the fault up, unless `more`, which is spread last, gives another `times`.
 */
const order = (match: string, kind: string, more: object = {}) =>
  service.ask('POST', '/_faults', { body: { match, kind, times: 1, ...more } });
const format = (ms: number) => new Date(ms).toISOString();

function open(token = coach) {
  const said: string[] = [];
  const links = new ShareLinks({
    base: service.base,
    sid: 'trakai-race',
    token: () => token,
    toast(text) {
      said.push(text);
      return undefined;
    },
  });
  return { links, said };
}

test('a link is made, copied, listed and taken back', async () => {
  const { links, said } = open();
  // This first call returns nothing but starts the load that the next line waits for.
  expect(links.html(format)).toBe('');
  await vi.waitFor(() => expect(links.links).not.toBeNull());
  const before = links.links!.length;

  // `create` sets `busy` before its first await, so the second call returns at once: one link, one
  // copy, one message.
  await Promise.all([links.create(), links.create()]);
  const { id, url } = links.fresh!;
  expect([links.links!.length, links.links![0]!.id]).toEqual([before + 1, id]);
  expect([clipboard, said]).toEqual([[url], ['Share link copied']]);
  expect(links.html(format)).toContain(`value="${url}"`);
  const token = new URL(url).searchParams.get('share');
  expect((await service.ask('GET', `/share/${token}`)).status).toBe(200);

  // The link is gone from the sheet even when it could not be taken back, and stays on the list.
  await order(`share-links/${id}`, 'status');
  // The id in the match keeps the fault for the DELETE; the list read that follows goes through.
  await links.revoke(id);
  expect([links.fresh, links.links![0]!.id]).toEqual([null, id]);
  expect(said.at(-1)).toBe('Could not revoke the link');
  expect(links.click('share-revoke', id)).toBe(true);
  await vi.waitFor(() => expect(links.links).toHaveLength(before));
  expect((await service.ask('GET', `/share/${token}`)).status).toBe(410);
});

test('the switches say what the service does, whatever becomes of an answer', async () => {
  const { links, said } = open();
  const kept = async () =>
    (await service.read('/sessions/trakai-race/share-links', { as: coach })).reveal_names;
  await links.load();
  // The first tap is slow: the second one counts all the same.
  await order('share-links/settings', 'stall', { ms: 200 });
  // `set` queues the calls, so the PUT of false is sent only after the stalled one has ended.
  await Promise.all([links.setReveal(true), links.setReveal(false)]);
  expect([links.reveal, await kept()]).toEqual([false, false]);

  // Unstubs itself first, so the inner `fetch` is the real one and a single request loses its
  // answer. The service has the change by then, and reading it back settles the write as done.
  vi.stubGlobal('fetch', async (...request: Parameters<typeof fetch>) => {
    vi.unstubAllGlobals();
    await fetch(...request);
    throw new TypeError('The connection broke.');
  });
  await links.setReveal(true);
  expect([links.reveal, await kept(), said]).toEqual([true, true, []]);
  await order('share-links/settings', 'status', { status: 403 });
  await links.setReveal(false);
  expect([links.reveal, said]).toEqual([true, ['Not saved — you may not edit this session']]);
});

test.each([
  [403, ''],
  [500, 'Could not load the share links'],
])('a list that answers %i says "%s"', async (status, err) => {
  await order('share-links', 'status', { status });
  const { links } = open();
  await links.load();
  expect(links).toMatchObject({ links: [], err });
  // Nothing is claimed of names that may be open to all.
  expect(links.html(format)).toContain(err || 'Anyone with the link');
  expect(links.html(format)).not.toMatch(/made-up|Real names|aria-pressed/);
  // `retry` loads only while `known` is false; the fault is spent, so this read succeeds.
  links.retry();
  await vi.waitFor(() => expect(links.html(format)).toContain('aria-pressed'));
});

test('only links that open something are listed, the newest first', () => {
  const list = [
    { id: 'old', created_at: '2026-07-01' },
    { id: 'gone', created_at: '2026-07-02', revoked_at: '2026-07-03' },
    { created_at: '2026-07-04' },
    null,
    { id: 'undated' },
    { id: 'new', created_at: '2026-07-05' },
  ];
  // A missing date sorts as an empty string, after the real ones.
  expect(liveLinks(list).map(({ id }) => id)).toEqual(['new', 'old', 'undated']);
  expect(liveLinks('none')).toEqual([]);
});
