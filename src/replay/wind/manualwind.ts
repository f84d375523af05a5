import type { ReplayPage } from '../page';

declare module '../page' {
  interface ReplayPage {
    /** The wind that an editor set by hand. */
    manualWind: { canUndo: boolean };
  }
}

interface Answer {
  entries?: unknown;
  can_undo?: boolean;
}

export function makeManualWind(page: ReplayPage): void {
  page.manualWind = { canUndo: false };
  void readManualWind(page);
}

/** Without an answer the stations' wind stays. */
export async function readManualWind({ api, weather, manualWind }: ReplayPage): Promise<void> {
  const answer = await api.json<Answer>('/wind-manual', { cache: false }).catch(() => null);
  if (!Array.isArray(answer?.entries)) return;
  weather.setManual(answer.entries);
  manualWind.canUndo = answer.can_undo === true;
}
