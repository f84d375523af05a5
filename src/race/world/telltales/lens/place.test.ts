import { expect, test } from 'vitest';
import { lensTop } from './place';

test('the lens keeps off positions and instruments, also where an open timeline moves it down', () => {
  const lens = { left: 270, right: 382, size: 112, bar: 66 };
  const card = (top: number) => ({ left: 8, right: 290, top, bottom: top + 226 });
  const positions = { left: 260, right: 382, top: 8, bottom: 150 };
  expect([
    lensTop({ ...lens, timeline: 0, panels: [] }),
    lensTop({ ...lens, timeline: 0, panels: [card(66)] }),
    lensTop({ ...lens, timeline: 167, panels: [] }),
    lensTop({ ...lens, timeline: 167, panels: [card(233)] }),
    lensTop({ ...lens, left: 300, timeline: 0, panels: [positions, card(66)] }),
  ]).toEqual([66, 300, 233, 467, 158]);
});
