import type { Api } from '../api';
import type { TrackWindow, WindowPoint } from '../types';

type ReadOptions = Parameters<Api['json']>[1];

/** Reads where the boats were. Whatever in the answer is no track is dropped here, so that nobody else has to look;
 *  an answer without `boats` fails. */
export async function readWindow(
  api: Pick<Api, 'json'>,
  path: string,
  options?: ReadOptions,
): Promise<TrackWindow> {
  const answer = await api.json<TrackWindow | null>(path, options);
  const boats = answer?.boats;
  if (!boats || typeof boats !== 'object') throw new SyntaxError('The answer has no tracks.');
  // Put right in place: the client shares it between all who ask.
  for (const [id, points] of Object.entries(boats)) {
    if (!Array.isArray(points)) delete boats[id];
    else if (!points.every(hasTime)) boats[id] = points.filter(hasTime);
  }
  if (!Array.isArray(answer.mount_corrected)) delete answer.mount_corrected;
  return answer;
}

function hasTime(point: WindowPoint | null): boolean {
  return Array.isArray(point) && Number.isFinite(point[0]);
}
