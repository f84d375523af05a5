import { doubtText, settle } from '#session/write';
import { ask, ServiceError, type ServiceOptions } from './service';

/** A record of the service, as it came. */
export type Held = Readonly<Record<string, unknown>>;

/** Shows the viewer a sentence while nobody knows what became of a change; may answer what takes it back. */
export type Say = (text: string) => (() => void) | undefined;

export interface Change extends ServiceOptions {
  /** Reads what the service holds; null when that is not what was asked for. Fails where it cannot be read. */
  look(): Promise<Held | null>;
  say: Say;
}

/** Changes something at the service; answers what it holds then. Fails when that was not done: with a `ServiceError`, or
 *  with the network's own error. */
export function change(path: string, { look, say, ...options }: Change): Promise<Held> {
  return settle({
    async send() {
      const answer = await ask<Held | null>(path, options);
      // Callers go by what the service holds: where it does not say that, `look` does.
      if (!answer) throw new Error('The service did not say what it holds.');
      if (answer.ok === false) throw new ServiceError(409, '');
      return answer;
    },
    look,
    inDoubt: () => say(doubtText()),
  });
}
