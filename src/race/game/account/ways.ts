import { loadGate } from '#account/gate/load';
import { ask, statusOf } from '#account/service';
import { isRecord } from '#base/checks';
import { apiBase } from '#session/api';
import { mayHoldTokens } from '#session/request';
import { isNotDone } from '#session/write';
import { lang } from '#texts/lang';
import { t } from '#texts/strings';
import { powToken } from '../relayline/token';

/** How a player signs in; each with its address, and the text for a refusal. */
const WAYS = {
  password: { path: '/v1/auth/login', refused: 'acctWrong' },
  code: { path: '/v1/auth/claim', refused: 'acctBadCode' },
  google: { path: '/v1/auth/google', refused: 'acctFailed' },
};
export type Way = keyof typeof WAYS;

const REFUSALS = [400, 401, 404];

interface Answer {
  /** What a success says; undefined for anything else. */
  json?: unknown;
  /** 0 without an answer. */
  status: number;
  /** The gate's own sentences: `text` replaces the reason of a refusal, `wait` follows it. */
  text?: string;
  wait?: string;
}

/** Sends a sign-in and answers its token. Fails with a sentence for the player; `say` is told what to show meanwhile. */
export async function sendWay(way: Way, body: object, say: (text: string) => void): Promise<string> {
  const { path, refused } = WAYS[way];
  // A link can name the server of a page: nobody's password goes to a stranger's.
  if (!mayHoldTokens(apiBase())) throw new Error(t('acctFailed'));
  // The proof of work comes first, so that a script pays before its first guess at a password.
  await powToken();
  const { json, status, text, wait } = await post(path, { ...body }, say).catch(
    (error): Answer => ({ status: statusOf(error) }),
  );
  const said = isRecord(json) ? json : {};
  if (typeof said.token === 'string' && said.token) return said.token;
  if (said.status === 'no_account') throw new Error(t('acctGoogleNoAccount'));
  const reason = t(REFUSALS.includes(status) ? refused : 'acctFailed');
  const words = text || (wait ? `${reason} ${wait}` : reason);
  // A code works once, and the service may have taken it all the same.
  const mayBeUsed = way === 'code' && !isNotDone({ status });
  throw new Error(mayBeUsed ? `${words} ${t('acctCodeUsed')}` : words);
}

async function post(
  path: string,
  body: Record<string, unknown>,
  say: (text: string) => void,
): Promise<Answer> {
  const gate = await loadGate();
  if (!gate) return { json: await ask(path, { method: 'POST', body }), status: 200 };
  const { ok, status, json, wait, text } = await gate.authPost(apiBase(), path, body, {
    lang: lang(),
    onStatus: () => say(gate.checkingText(lang())),
  });
  return ok ? { json, status } : { status, text, wait: wait ? gate.waitText(wait, lang()) : '' };
}
