import { expect, test } from 'vitest';
import type { Clips } from '../clips/clips';
import { parseClipList } from '../clips/record';
import type { VideoService } from '../clips/service';
import { Edits } from './edits';

test.each([
  [true, 'Hidden'],
  [false, 'No connection — nothing was changed.'],
])(
  'a lost answer: the clip is hidden at the service, %s, and the editor hears "%s"',
  async (hidden, words) => {
    const rows = (hidden: boolean) => parseClipList({ videos: [{ id: 'a', hidden }] }).rows;
    const said: string[] = [];
    const edits = new Edits({
      service: { send: () => Promise.reject(new TypeError('Failed to fetch')) } as unknown as VideoService,
      clips: { rows: rows(false), look: async () => rows(hidden), load: async () => {} } as unknown as Clips,
      page: { toast: (text) => void said.push(text) },
      changed: () => {},
    });
    await edits.hide(rows(false)[0]!);
    expect(said).toEqual([words]);
  },
);
