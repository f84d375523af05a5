import type { ReplayPage } from '../page';

/** The wind that an editor set by hand; without an answer the stations' stays. */
export async function readManualWind({ api, weather }: ReplayPage): Promise<void> {
  const answer = await api.json<{ entries?: unknown }>('/wind-manual', { cache: false }).catch(() => null);
  if (Array.isArray(answer?.entries)) weather.setManual(answer.entries);
}
