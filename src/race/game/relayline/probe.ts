import { FROM_RELAY, readMessage } from '#race/wire/messages';
import { relayHello, relayOffline } from './hello';
import { relayUrl } from './url';

/** Whether a newcomer would get in; `anonfull` holds for guests only. `closed`: there is no relay. `offline`: there is one,
 *  or may be one, out of reach. */
export type Openness = 'open' | 'full' | 'anonfull' | 'closed' | 'offline';

const PATIENCE_MS = 3500;
const KEPT_MS = 60_000;
/** A full relay soon has room again. */
const KEPT_FULL_MS = 20_000;

/** The relay has answered this page before: when it doesn't, the line is to blame. */
let isThere = false;
let known: { url: string; at: number; keptMs: number; answer: Promise<Openness> } | null = null;

/** Asked anew only when the last answer is old, so that a menu can ask whenever it is drawn. Never fails. */
export function probe(url = relayUrl(), ms = PATIENCE_MS): Promise<Openness> {
  const now = performance.now();
  if (known?.url === url && now - known.at < known.keptMs) return known.answer;
  const asked = { url, at: now, keptMs: KEPT_MS, answer: ask(url, ms, known !== null) };
  known = asked;
  void asked.answer.then((answer) => {
    if (answer === 'full' || answer === 'anonfull') asked.keptMs = KEPT_FULL_MS;
  });
  return asked.answer;
}

export function forgetProbe(): void {
  known = null;
}

async function ask(url: string, ms: number, fresh: boolean): Promise<Openness> {
  const isTest = new URLSearchParams(location.search).has('relay');
  const isOn = isTest || (await relayHello(fresh || relayOffline())).on;
  const answer = isOn ? await firstWord(url, ms) : 'closed';
  if (isTest ? answer !== 'closed' : isOn) isThere = true;
  return answer === 'closed' && (isThere || relayOffline()) ? 'offline' : answer;
}

function firstWord(url: string, ms: number): Promise<Openness> {
  return new Promise((resolve) => {
    let socket: WebSocket;
    try {
      socket = new WebSocket(url);
    } catch {
      resolve('closed');
      return;
    }
    const end = (answer: Openness) => {
      clearTimeout(timer);
      resolve(answer);
      socket.close();
    };
    const timer = setTimeout(() => end(socket.readyState === WebSocket.OPEN ? 'open' : 'closed'), ms);
    socket.onmessage = ({ data }) => end(opennessOf(String(data)));
    socket.onerror = socket.onclose = () => end('closed');
  });
}

function opennessOf(said: string): Openness {
  const message = readMessage(FROM_RELAY, said);
  if (message?.t !== 'hi') return 'open';
  if (message.full) return 'full';
  return message.anon ? 'anonfull' : 'open';
}
