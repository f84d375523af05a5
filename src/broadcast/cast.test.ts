import { afterEach, expect, test, vi } from 'vitest';
import { mountCast } from './cast';
import { openSession } from './cast/session';
import type { TvPage } from './tvs';

const server = vi.fn<typeof fetch>();
const tvs = {
  SID: 's',
  UTOK: 'mine',
  colorOfId: (id: string) => (id === 'none' ? null : '#123456'),
} as TvPage;

afterEach(() => {
  vi.unstubAllGlobals();
  server.mockReset();
});

test('a browser without WebGL2 is told before anything is read', async () => {
  vi.stubGlobal('fetch', server);
  vi.stubGlobal('document', { createElement: () => ({ getContext: () => null }) });
  const onFail = vi.fn();
  expect(await mountCast({ canvas: {} as HTMLCanvasElement, tvs, onFail })).toBeUndefined();
  expect(onFail.mock.calls).toEqual([['webgl', undefined]]);
  expect(server).not.toHaveBeenCalled();
});

test("boats have the page's colours, coaches and committee a quiet one", async () => {
  serve([{ boat_id: 'a' }, { boat_id: 'none' }, { boat_id: 'rib', role: 'coach' }]);
  const { roster } = await openSession(tvs);
  // `colorOfId` has null for `none`, so any hex colour will do there. It would give #123456 for
  // `rib` too, so the grey shows that a coach's colour isn't the page's.
  expect(roster.map(({ color }) => color)).toEqual(['#123456', expect.stringMatching(/^#/), '#aeb8c0']);
});

test.each([
  ['nobody is left', [{ boat_id: 'a', hidden: true }], undefined],
  ['the boats cannot be read', null, expect.any(Error)],
])('no picture when %s', async (_why, boats, reason) => {
  serve(boats);
  await expect(openSession(tvs)).rejects.toMatchObject({ kind: 'load', reason });
});

function serve(boats: object[] | null): void {
  vi.stubGlobal('fetch', server);
  server.mockImplementation(async (address) => {
    const isRoster = String(address).endsWith('/boats');
    // Only the roster fails; other addresses still answer, so the rejection comes from the boats.
    if (isRoster && !boats) return new Response('', { status: 500 });
    return Response.json(isRoster ? { boats } : { boats: {}, first_fix_ms: 0, last_fix_ms: 1000 });
  });
}
