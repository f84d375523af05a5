import { expect, test } from 'vitest';
import { lensTop } from './place';

test('the lens keeps off the instrument card, also where an open timeline moves both down', () => {
  const lens = { left: 270, right: 382, size: 112, bar: 66 };
  const card = (top: number) => ({ left: 8, right: 290, top, bottom: top + 226 });
  expect([
    lensTop({ ...lens, timeline: 0, card: null }),
    lensTop({ ...lens, timeline: 0, card: card(66) }),
    lensTop({ ...lens, timeline: 167, card: null }),
    lensTop({ ...lens, timeline: 167, card: card(233) }),
  ]).toEqual([66, 300, 233, 467]);
});
