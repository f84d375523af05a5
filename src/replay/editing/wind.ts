import { manualAt } from '#session/weather/manual';
import type { ReplayPage } from '../page';
import { readManualWind, takeManualWind } from '../wind/manualwind';
import { type Sent, send } from './send';
import type { Turns } from './turns';
import type { Saved, WindEditing } from './types';

const PATH = '/wind-manual';

/** The hand-set wind and current. Every answer brings the whole list, which the page takes over. */
export function makeWindEditing(page: ReplayPage, turns: Turns): WindEditing {
  const { weather } = page;

  const write = (path: string, body: object, isDone: () => boolean): Promise<Saved> =>
    turns.take(PATH, async () => {
      const look = async () => ((await readManualWind(page)) && isDone() ? { ok: true } : null);
      const sent: Sent = await send(page, { method: 'POST', path, body, look });
      const ok = sent.ok && sent.held?.ok === true;
      if (ok) takeManualWind(page, sent.held);
      return { ok, status: sent.status };
    });

  return {
    canUndo: () => page.manualWind.canUndo,
    save: (body) =>
      write(PATH, body, () => {
        if (!('clear' in body)) {
          return weather.manual.some((entry) =>
            Object.entries(body).every(([field, value]) => entry[field as keyof typeof entry] === value),
          );
        }
        const inForce = manualAt(weather.manual, body.from_ms ?? 0);
        return body.clear.every((part) => !inForce[part]);
      }),
    undo() {
      const before = JSON.stringify(weather.manual);
      return write(`${PATH}/undo`, {}, () => JSON.stringify(weather.manual) !== before);
    },
  };
}
