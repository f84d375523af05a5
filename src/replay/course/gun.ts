import type { Api } from '#session/api';

interface RaceAnswer {
  race?: Record<string, unknown> | null;
}

/** The moment of the start, the race committee's own word first; null without a race. */
export async function readGun(api: Api): Promise<number | null> {
  const answer = await api.json<RaceAnswer | null>('/race').catch(() => null);
  const race = answer?.race;
  const times = [race?.gun_override_ms, race?.gun_ms, race?.start_at_ms];
  return times.find((time): time is number => Number.isFinite(time)) ?? null;
}
