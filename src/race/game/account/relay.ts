import { ServiceError } from '#account/service';
import { isRecord } from '#base/checks';
import { request, successOf } from '#session/request';

/** Asks the game's relay about a signed-in player. Fails for every answer that is no success of the relay's own, and
 *  for a read that brings no record: whoever took that for "nothing saved" would write over a player's records. */
export function askRelay(
  method: 'GET' | 'PUT' | 'POST',
  path: 'me' | 'save' | 'delete',
  token: string,
  content?: object,
): Promise<Record<string, unknown>> {
  const headers: Record<string, string> = { Authorization: `Bearer ${token}` };
  if (content) headers['Content-Type'] = 'application/json';
  const take = async (answer: Response) => {
    if (!answer.ok) throw new ServiceError(answer.status, '');
    const said = await successOf(answer);
    if (method === 'GET' && !isRecord(said)) throw new Error('The relay cannot be understood.');
    return isRecord(said) ? said : {};
  };
  const body = content && JSON.stringify(content);
  return request(`/race/api/${path}`, take, { method, headers, body, cache: 'no-store' });
}

/** Has the relay forget the player's game; fails when that was not done. When its answer got lost, what it holds tells. */
export async function deleteGame(token: string): Promise<void> {
  try {
    await askRelay('POST', 'delete', token);
  } catch (failure) {
    const { blob } = await askRelay('GET', 'save', token);
    if (blob) throw failure;
  }
}
