/*
 * Runs SessionReader on a stubbed `fetch` that keeps requests open until the test answers them, so
 * a test decides in which order answers arrive. The first two tests start a read without awaiting
 * it, answer its exact query through `answer`, await the read and then compare the reader's public
 * fields. The last one swaps in a `fetch` that answers at once.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { SignIn } from '../signin';
import { PAGE } from './query';
import { SessionReader } from './reader';

/** Requests that wait for an answer, by their address; calling one answers it. */
let open: Map<string, (answer: Response) => void>;
let reader: SessionReader;

beforeEach(() => {
  open = new Map();
  vi.stubGlobal('fetch', (address: string) => new Promise((answer) => open.set(address, answer)));
  reader = new SessionReader(
    new SignIn(),
    () => 'boat-1',
    () => {},
  );
});
afterEach(() => vi.unstubAllGlobals());

const rows = (from: number, count: number) =>
  Array.from({ length: count }, (_, i) => ({ id: `s${from + i}` }));

async function answer(query: string, sessions: object[] | null): Promise<void> {
  // The reader awaits `whoami` before it asks for the list, so the request isn't open yet when
  // `read` returns.
  await vi.waitFor(() => expect([...open.keys()]).toContain(`/v1/sessions?${query}`));
  open.get(`/v1/sessions?${query}`)!(Response.json({ sessions }, { status: sessions ? 200 : 503 }));
}

test('only the newest read counts, whatever order the answers come in', async () => {
  const first = reader.read();
  reader.wanted.text = 'two words';
  const second = reader.read();
  await answer('limit=120&q=two%20words', rows(5, 1));
  await second;
  // The older read fails last. Its number is no longer the latest, so its 503 never reaches
  // `trouble`.
  await answer('limit=120', null);
  await first;
  expect(reader).toMatchObject({ rows: rows(5, 1), trouble: null, isBusy: false, publicCount: null });
});

test('older pages: one that fails is asked for again, one that overlaps lists nothing twice', async () => {
  const first = reader.read();
  await answer('limit=120', rows(0, PAGE));
  await first;
  expect(reader).toMatchObject({ more: true, publicCount: PAGE });

  // What is being typed meanwhile belongs to the next search.
  reader.wanted.text = 'reg';
  const failed = reader.readOlder();
  await answer('limit=120&offset=120', null);
  await failed;
  expect(reader).toMatchObject({ trouble: 503, more: true });
  // The retry has the same address as the failed request. With the old entry left in, `answer`
  // would settle that one again and the new request would wait forever.
  open.clear();

  const again = reader.readOlder();
  // These are s119, s120 and s121. s119 is already listed, so 122 rows remain, and three rows are
  // less than a full page, so `more` ends.
  await answer('limit=120&offset=120', rows(PAGE - 1, 3));
  await again;
  expect(reader).toMatchObject({ rows: rows(0, PAGE + 2), trouble: null, more: false });
});

test('a network’s log-in page in place of the list counts as a failed read, not as an empty list', async () => {
  vi.stubGlobal('fetch', async () => new Response('<h1>Welcome to the harbour’s network</h1>'));
  await reader.read();
  expect(reader).toMatchObject({ trouble: 0, publicCount: null });
});
