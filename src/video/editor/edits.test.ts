/*
 * Hides a clip against a faked `fetch` and checks the one message the editor gets. The real
 * service and `Api` run in between, so the answers pass through their own reading of them.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { Api } from '#session/api';
import type { Clips } from '../clips/clips';
import { parseClipList } from '../clips/record';
import { VideoService } from '../clips/service';
import { Edits } from './edits';

afterEach(() => void vi.unstubAllGlobals());

/**
 * `fetch` rejects with a `TypeError` when the network fails.
 */
const lost = () => Promise.reject(new TypeError('Failed to fetch'));
/**
 * Status 200, but a page where the service's answer should be: it must not pass for success.
 */
const logIn = async () => new Response('<!doctype html><title>Harbour Wi-Fi</title>');

test.each([
  ['without words', false, 'Hidden', async () => new Response()],
  ['lost', true, 'Hidden', lost],
  ['lost', false, 'No connection — nothing was changed.', lost],
  ["a harbour's log-in page", false, 'No connection — nothing was changed.', logIn],
])(
  'the answer is %s, the clip is hidden: %s, and the editor hears "%s"',
  async (_, hidden, words, answer) => {
    vi.stubGlobal('fetch', answer);
    // `rows` is the list before the write and `look` what the service holds after it. With the
    // answer lost, a difference between them is what shows that the write arrived.
    const rows = (hidden: boolean) => parseClipList({ videos: [{ id: 'a', hidden }] }).rows;
    const said: string[] = [];
    const edits = new Edits({
      service: new VideoService(new Api('', 's'), () => ''),
      clips: { rows: rows(false), look: async () => rows(hidden), load: async () => {} } as unknown as Clips,
      page: { toast: (text) => void said.push(text) },
      changed: () => {},
    });
    await edits.hide(rows(false)[0]!);
    expect(said).toEqual([words]);
  },
);
