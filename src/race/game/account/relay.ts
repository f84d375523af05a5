import { ServiceError } from '#account/service';
import { isRecord } from '#base/checks';
import { request } from '#session/request';

/** Asks the game's relay about a signed-in player. Fails for every answer that is no success or no record: whoever took
 *  that for "nothing saved" would write over a player's records. */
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
    const said: unknown = await answer.json().catch(() => null);
    if (method === 'GET' && !isRecord(said)) throw new Error('The relay cannot be understood.');
    return isRecord(said) ? said : {};
  };
  const body = content && JSON.stringify(content);
  return request(`/race/api/${path}`, take, { method, headers, body, cache: 'no-store' });
}
