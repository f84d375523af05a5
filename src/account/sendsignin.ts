import { apiBase } from '#session/api';
import { mayHoldTokens } from '#session/request';
import { lang, t } from '#texts/lang';
import { type ServerRow, textOf } from './answers';
import { loadGate } from './gate/load';
import { ask, ServiceError } from './service';

/** What the service says to a sign-in that it does not refuse. Empty where it says nothing. */
export interface SignInAnswer {
  token: string;
  detail: string;
  /** "no_account" for a Google account that nobody here has. */
  status: string;
  email: string;
}

/** Sends a sign-in through the gate. `say` is told what to show while that takes its time; a failure's message is for the
 *  viewer. */
export async function sendSignIn(
  path: string,
  body: Record<string, unknown>,
  say: (text: string) => void,
): Promise<SignInAnswer> {
  // A link can name the server of a page: nobody's password goes to a stranger's.
  if (!mayHoldTokens(apiBase())) throw new Error(t('sign-in failed'));
  const { token, detail, status, email } = (await send(path, body, say).catch(explain)) ?? {};
  return { token: textOf(token), detail: textOf(detail), status: textOf(status), email: textOf(email) };
}

async function send(
  path: string,
  body: Record<string, unknown>,
  say: (text: string) => void,
): Promise<ServerRow | null> {
  const gate = await loadGate();
  if (!gate) return ask(path, { method: 'POST', body });

  const { ok, status, json, wait, text } = await gate.authPost(apiBase(), path, body, {
    lang: lang(),
    onStatus: () => say(gate.checkingText(lang())),
  });
  if (ok && !json) throw new Error('What came is no answer of the service.');
  if (ok) return json;
  const refusal = new ServiceError(status, text || (typeof json?.detail === 'string' ? json.detail : ''));
  if (text || !wait) throw refusal;
  throw new ServiceError(status, `${refusal.message}. ${gate.waitText(wait, lang())}`);
}

/** What is said otherwise of a lost connection is English, and for developers. */
function explain(error: unknown): never {
  throw error instanceof ServiceError
    ? error
    : new Error(t('The connection broke before you were signed in. Try again.'));
}
