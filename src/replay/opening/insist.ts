import { tryAgain } from '#base/tryagain';
import { status } from '../chrome/status';
import type { EarlyEnd } from './earlyend';

/** Reads what no replay can do without: while that fails the viewer is told why, and it is tried again. The service's
 *  clear no ends the way. */
export async function insist<Result>(
  read: () => Promise<Result>,
  reasonOf: (error: unknown) => EarlyEnd,
): Promise<Result> {
  try {
    return await tryAgain(read, { onFail: (error) => status(reasonOf(error).line) });
  } catch (error) {
    throw reasonOf(error);
  }
}
