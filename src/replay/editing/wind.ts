import { type ManualWindEntry, manualAt } from '#session/weather/manual';
import type { ReplayPage } from '../page';
import { type ManualWindAnswer, takeManualWind } from '../wind/manualwind';
import { send } from './send';
import type { Turns } from './turns';
import type { ManualWindRemoval, Saved, WindEditing } from './types';

const PATH = '/wind-manual';
/** An entry sets the wind, or the current, if it has this field. */
const FIELDS = { wind: 'twd', current: 'cur_dir' } as const;

type Entries = readonly ManualWindEntry[];

/** The hand-set wind and current. Every answer brings the whole list, which the page takes over. */
export function makeWindEditing(page: ReplayPage, turns: Turns): WindEditing {
  const { api, weather } = page;

  const write = (path: string, body: object, isDone: (entries: Entries) => boolean): Promise<Saved> =>
    turns.take(PATH, async (say) => {
      const look = async () => {
        const answer = await api.json<ManualWindAnswer>(PATH, { cache: false });
        takeManualWind(page, answer);
        return isDone(weather.manual) ? { ...answer } : null;
      };
      const { ok, status, held } = await send(page, { method: 'POST', path, body, look, say });
      if (ok) takeManualWind(page, held);
      return { ok, status };
    });

  return {
    canUndo: () => page.manualWind.canUndo,
    save: (body) =>
      write(PATH, body, (entries) => ('clear' in body ? isCleared(entries, body) : holds(entries, body))),
    undo() {
      const before = JSON.stringify(weather.manual);
      return write(`${PATH}/undo`, {}, (entries) => JSON.stringify(entries) !== before);
    },
  };
}

function holds(entries: Entries, body: object): boolean {
  const fields = Object.entries(body) as [keyof ManualWindEntry, unknown][];
  return entries.some((entry) => fields.every(([field, value]) => entry[field] === value));
}

/** Whether nothing is left of what was to go: neither what held at that moment nor what was set for later. */
function isCleared(entries: Entries, { clear, from_ms }: ManualWindRemoval): boolean {
  const since = from_ms ?? 0;
  const inForce = manualAt(entries, since);
  return clear.every((part) => {
    const isSetLater = entries.some((entry) => (entry.from_ms ?? 0) >= since && entry[FIELDS[part]] != null);
    return !inForce[part] && !isSetLater;
  });
}
