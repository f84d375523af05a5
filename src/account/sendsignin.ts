import { apiBase } from '#session/api';
import { lang } from '#texts/lang';
import { loadGate } from './gate/load';
import { ask, ServiceError } from './service';

/** What the service says to a sign-in that it does not refuse. */
export interface SignInAnswer {
  token?: string;
  detail?: string;
  /** "no_account" for a Google account that nobody here has. */
  status?: string;
  email?: string;
}

/** Sends a sign-in through the gate. `say` is told what to show while that takes its time; a failure's message is for the
 *  viewer. */
export async function sendSignIn(
  path: string,
  body: Record<string, unknown>,
  say: (text: string) => void,
): Promise<SignInAnswer | null> {
  const gate = await loadGate();
  if (!gate) return ask(path, { method: 'POST', body });

  const { ok, status, json, wait, text } = await gate.authPost(apiBase(), path, body, {
    lang: lang(),
    onStatus: () => say(gate.checkingText(lang())),
  });
  if (ok) return json;
  const refusal = new ServiceError(status, text || (typeof json?.detail === 'string' ? json.detail : ''));
  if (text || !wait) throw refusal;
  throw new ServiceError(status, `${refusal.message}. ${gate.waitText(wait, lang())}`);
}
