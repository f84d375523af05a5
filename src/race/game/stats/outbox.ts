import { request } from '#session/request';
import { lateHello } from '../relayline/hello';
import { powToken } from '../relayline/token';

export type Fields = Record<string, unknown>;

const ADDRESS = '/race/api/ev';
const EVERY_MS = 15_000;
const MOST_WAITING = 200;
const BATCH = 40;
const LONGEST_VISIT_MS = 86_400_000;

/** Events on their way to the relay: in batches, seldom, and only while it takes them. Its failures never reach the
 *  rest of the game. */
export class Outbox {
  /** The relay takes statistics. */
  on = false;
  /** It is known whether it does, and the proof of work that it wants with them is there. */
  ready = false;
  /** Random for each page, and kept nowhere. */
  private readonly vid = randomId();
  private readonly waiting: Fields[] = [];
  private pow: string | null = null;
  /** A refused proof of work was replaced by a new one, which is done only once. */
  private isRenewed = false;
  private mayPost = true;
  private timer: ReturnType<typeof setInterval> | undefined;

  constructor(
    /** The signed-in player's; empty for anybody else. */
    private readonly token: () => string,
  ) {
    void this.open();
  }

  add(k: string, fields: object): void {
    if (this.ready && !this.on) return;
    const t = Math.min(LONGEST_VISIT_MS, Math.round(performance.now()));
    const said = Object.entries(fields).filter(
      ([, value]) => value !== undefined && value !== null && value !== '',
    );
    this.waiting.push({ k, t, ...Object.fromEntries(said) });
    if (this.waiting.length > MOST_WAITING) this.waiting.shift();
  }

  /** Sends a batch if it is time to. `hide`: the page may never get another chance. */
  flush(hide = false): void {
    if (!this.on || !this.ready || !this.waiting.length || !(hide || this.mayPost)) return;
    this.mayPost = false;
    this.beat();
    const ev = this.waiting.splice(0, BATCH);
    const body = JSON.stringify({ v: 1, vid: this.vid, ev, ...(this.pow && { pow: this.pow }) });
    const token = this.token();
    // A beacon can't be signed.
    if (hide && !token && beacon(body)) return;
    void post(body, token).then((status) => this.answered(status, ev));
  }

  private async open(): Promise<void> {
    const { on, stats } = await lateHello();
    this.on = on && stats;
    if (this.on) this.pow = await powToken();
    this.ready = true;
    if (!this.on) {
      this.waiting.length = 0;
      return;
    }
    this.beat();
    this.flush();
  }

  /** From now on, lets a batch go every `EVERY_MS`. */
  private beat(): void {
    clearInterval(this.timer);
    this.timer = setInterval(() => {
      this.mayPost = true;
      this.flush();
    }, EVERY_MS);
  }

  private answered(status: number, ev: Fields[]): void {
    if (status === 0 || status >= 500) {
      this.on = false;
      this.waiting.length = 0;
      clearInterval(this.timer);
    } else if (status === 403 && !this.isRenewed) void this.renew(ev);
  }

  /** Takes a refused batch back, and sends nothing until a new proof of work is there. */
  private async renew(refused: Fields[]): Promise<void> {
    this.isRenewed = true;
    this.waiting.unshift(...refused);
    this.waiting.splice(0, this.waiting.length - MOST_WAITING);
    this.ready = false;
    this.pow = await powToken(true);
    this.ready = true;
  }
}

/** All that is sent of somebody who asks not to be tracked: that there was a visit. */
export async function ping(): Promise<void> {
  const { on, stats } = await lateHello();
  if (!on || !stats) return;
  const pow = await powToken();
  const body = JSON.stringify({ v: 1, dnt: 1, ...(pow && { pow }) });
  if (!beacon(body)) await post(body, '');
}

function beacon(body: string): boolean {
  try {
    return navigator.sendBeacon(ADDRESS, body);
  } catch {
    return false;
  }
}

/** The answer's status; 0 without one. */
function post(body: string, token: string): Promise<number> {
  const headers = { 'Content-Type': 'text/plain', ...(token && { Authorization: `Bearer ${token}` }) };
  const statusOf = async (answer: Response) => {
    // Unread, it would keep its connection busy.
    await answer.text();
    return answer.status;
  };
  // Outlives the page, as a beacon does.
  return request(ADDRESS, statusOf, { method: 'POST', keepalive: true, headers, body }).catch(() => 0);
}

function randomId(): string {
  return Array.from(crypto.getRandomValues(new Uint8Array(8)), (byte) =>
    byte.toString(16).padStart(2, '0'),
  ).join('');
}
