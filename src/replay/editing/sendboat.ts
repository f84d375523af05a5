import type { Say } from '#account/change';
import type { ReplayPage } from '../page';
import { type Held, type Sent, send } from './send';

/** Changes one boat's row; `isHeld` tells whether a row says what was written. */
export function sendBoat(
  page: ReplayPage,
  id: string,
  body: object,
  isHeld: (row: Held) => boolean,
  say: Say,
): Promise<Sent> {
  return send(page, {
    method: 'PATCH',
    path: `/boats/${encodeURIComponent(id)}`,
    body,
    say,
    async look() {
      const { boats } = await page.api.json<{ boats: Held[] }>('/boats', { cache: false });
      return boats.find((row) => row.boat_id === id && isHeld(row)) ?? null;
    },
  });
}
