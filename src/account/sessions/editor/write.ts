import { ask, ServiceError, type ServiceOptions, statusOf } from '../../service';

/** Sends a write and fails when it was not done. A lost answer says nothing about the write itself: then `look` finds out,
 *  or the write is one that can be sent again without harm. */
export async function write(
  path: string,
  options: ServiceOptions,
  look: () => Promise<boolean> = () => ask(path, options).then(() => true),
): Promise<void> {
  try {
    const answer = await ask<{ ok?: unknown } | null>(path, options);
    if (answer?.ok === false) throw new ServiceError(409, '');
  } catch (error) {
    const status = statusOf(error);
    const isRefused = status >= 400 && status < 500;
    if (isRefused || !(await look().catch(() => false))) throw error;
  }
}
