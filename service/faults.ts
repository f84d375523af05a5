import type { IncomingMessage, ServerResponse } from 'node:http';
import { setTimeout as sleep } from 'node:timers/promises';
import { number, oneOf, onlyFields, text } from './fields';
import { Refusal, readRecord, sendJson, sendText } from './http';

const kinds = ['status', 'stall', 'malformed', 'html', 'absurd'] as const;

/** Makes requests whose address contains `match` go wrong, `times` times or until told otherwise. */
interface Fault {
  match: string;
  kind: (typeof kinds)[number];
  /** For "status": the answer's status and, as its JSON body, what goes with it. */
  status: number;
  reason?: string;
  /** For "stall": how long the answer waits. */
  ms: number;
  times: number;
}

/** Trouble to order, for tests of pages: POST /v1/_faults adds one, DELETE takes them all back. */
export class Faults {
  private list: Fault[] = [];

  async control(req: IncomingMessage, res: ServerResponse): Promise<void> {
    if (req.method === 'DELETE') this.list = [];
    else if (req.method === 'POST') this.list.push(faultOf(await readRecord(req)));
    else throw new Refusal(405, 'Only POST and DELETE are answered here.');
    sendJson(res, 200, { faults: this.list });
  }

  /** Does what was ordered for an address. True: the request has been answered; 'absurd': its answer is to be spoilt. */
  async strike(url: string, res: ServerResponse): Promise<boolean | 'absurd'> {
    const fault = this.list.find(({ match }) => url.includes(match));
    if (!fault) return false;
    if (--fault.times <= 0) this.list = this.list.filter((one) => one !== fault);
    switch (fault.kind) {
      case 'status':
        throw new Refusal(fault.status, 'Ordered to fail.', { reason: fault.reason });
      case 'stall':
        await sleep(fault.ms);
        return false;
      case 'malformed':
        sendText(res, 200, '{"boats": [', 'application/json');
        return true;
      case 'html':
        sendText(res, 200, '<!doctype html><title>Not what was asked for</title>', 'text/html');
        return true;
      case 'absurd':
        return 'absurd';
    }
  }
}

function faultOf(body: Record<string, unknown>): Fault {
  onlyFields(body, ['match', 'kind', 'status', 'reason', 'ms', 'times']);
  return {
    match: text(body, 'match', 200),
    kind: oneOf(body, 'kind', kinds),
    status: 'status' in body ? number(body, 'status', 400, 599) : 500,
    reason: 'reason' in body ? text(body, 'reason', 100) : undefined,
    ms: 'ms' in body ? number(body, 'ms', 0, 120_000) : 1000,
    times: 'times' in body ? number(body, 'times', 1, 1e6) : Number.MAX_SAFE_INTEGER,
  };
}

const absurdities = [null, -1e12, 1e300, 'NaN', '', { surprise: true }, '<img src=x onerror=alert(1)>'];
const EVERY = 7;

/** The same answer with every seventh value missing or absurd. Ids and times stay, or there would be no rows. */
export function absurd(answer: unknown): unknown {
  let count = 0;
  const spoil = (value: unknown, key: string, place: number): unknown => {
    if (Array.isArray(value)) return value.map((one, i) => spoil(one, key, i));
    if (typeof value === 'object' && value !== null) {
      return Object.fromEntries(Object.entries(value).map(([name, one]) => [name, spoil(one, name, 0)]));
    }
    const kept = /(^|_)id$/.test(key) || (typeof value === 'number' && value > 1e11 && place === 0);
    return kept || ++count % EVERY ? value : absurdities[(count / EVERY) % absurdities.length];
  };
  return spoil(answer, '', 0);
}
