import type { Api } from '#session/api';
import { readSometime } from '#session/api/sometime';
import type { RaceRecord } from '#sound/horns';

/** What was written down of the race; null without one. Read once, however many ask. */
export async function readRace(api: Api): Promise<RaceRecord | null> {
  const answer = await readSometime<{ race?: RaceRecord | null }>(api, '/race');
  return answer?.race ?? null;
}

/** The moment of the start, the race committee's own word first; null without a race. */
export async function readGun(api: Api): Promise<number | null> {
  const race = await readRace(api);
  const times = [race?.gun_override_ms, race?.gun_ms, race?.start_at_ms];
  return times.find((time): time is number => Number.isFinite(time)) ?? null;
}
