import { readSometime } from '#session/api/sometime';
import type { ReplayPage } from '../page';

declare module '../page' {
  interface ReplayPage {
    /** The wind that an editor set by hand. */
    manualWind: { canUndo: boolean };
  }
}

const PATH = '/wind-manual';
const AFRESH = { cache: false };

/** As the service sends it. */
export interface ManualWindAnswer {
  entries?: unknown;
  can_undo?: boolean;
}

export function makeManualWind(page: ReplayPage): void {
  page.manualWind = { canUndo: false };
  void readManualWind(page, readSometime(page.api, PATH, AFRESH));
}

/** Without an answer the stations' wind stays. */
export async function readManualWind(
  page: ReplayPage,
  reading = page.api.json<ManualWindAnswer | null>(PATH, AFRESH).catch(() => null),
): Promise<void> {
  const held = page.weather.manual;
  const answer = await reading;
  // An editor's change was answered meanwhile: this one may not know it yet.
  if (page.weather.manual === held) takeManualWind(page, answer);
}

/** Takes the service's list over, where the answer has one. */
export function takeManualWind({ weather, manualWind }: ReplayPage, answer: ManualWindAnswer | null): void {
  if (!Array.isArray(answer?.entries)) return;
  weather.setManual(answer.entries);
  manualWind.canUndo = answer.can_undo === true;
}
