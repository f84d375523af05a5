import { recordsIn, type ServerRow } from '../answers';
import { ask, statusOf } from '../service';
import type { SignIn } from '../signin';
import { type ListQuery, listQuery, looksLikeBoat, PAGE, parseDayToken } from './query';
import { type BoatSession, boatList } from './rows';

/** Everything that a boat sailed in the last two years. */
const OF_BOAT = 'days=730&limit=200';

/** Reads the list that the viewer wants to see. Only the newest read counts: whatever an older one brings is dropped. */
export class SessionReader {
  /** Reads the sessions of the viewer's boat, in place of the service's list. */
  ofBoat = false;
  /** What the viewer looks for; `read` takes it up. */
  readonly wanted = { text: '', day: '', club: '', owner: '' };

  rows: ServerRow[] = [];
  /** There may be older ones. */
  more = false;
  isBusy = false;
  /** The status of a failed read, 0 without an answer; null when all is well. */
  trouble: number | null = null;
  /** Null until they are read. */
  boatRows: BoatSession[] | null = null;
  /** The boat that the text names, with its sessions. */
  namedBoat: { id: string; rows: BoatSession[] } | null = null;
  /** How many sessions strangers see; null until one has looked. */
  publicCount: number | null = null;

  private latest = 0;
  /** The query that brought `rows`, and how many rows the service has sent for it, doubles included. */
  private asked: ListQuery = {};
  private given = 0;

  constructor(
    private readonly signIn: SignIn,
    private readonly boatId: () => string | null,
    private readonly onChange: () => void,
  ) {}

  /** The day asked for, picked or typed; null for none. */
  get day(): string | null {
    return this.wanted.day || parseDayToken(this.wanted.text);
  }

  /** The rows are a search's results, or soon will be. */
  get isSearch(): boolean {
    return [this.wanted, this.asked].some(({ day, text }) => day || text?.trim());
  }

  /** From the newest on. */
  read(): Promise<void> {
    return this.run(async () => (this.ofBoat ? this.readBoat() : this.readFirst()));
  }

  readOlder(): Promise<void> {
    return this.run(async () => {
      const rows = await readSessions(this.signIn, { ...this.asked, offset: this.given });
      return () => {
        this.namedBoat = null;
        this.take(rows, this.rows);
      };
    });
  }

  /** Another viewer, or another boat: what was read is not for them. */
  forget(): void {
    this.latest++;
    this.isBusy = false;
    this.rows = [];
    this.more = false;
    this.boatRows = null;
    this.namedBoat = null;
  }

  /** `work` answers what to do with what it has read. */
  private async run(work: () => Promise<() => void>): Promise<void> {
    const read = ++this.latest;
    this.isBusy = true;
    this.trouble = null;
    this.onChange();
    let take = () => {};
    let trouble: number | null = null;
    try {
      take = await work();
    } catch (error) {
      trouble = statusOf(error);
    }
    if (read !== this.latest) return;
    take();
    this.trouble = trouble;
    this.isBusy = false;
    this.onChange();
  }

  private async readBoat(): Promise<() => void> {
    const id = this.boatId();
    const rows = this.boatRows ?? (id === null ? [] : await readBoatSessions(id));
    return () => {
      this.boatRows = rows;
    };
  }

  private async readFirst(): Promise<() => void> {
    const asked = { ...this.wanted };
    const rows = await readSessions(this.signIn, asked);
    return () => {
      this.asked = asked;
      this.given = 0;
      this.take(rows, []);
      if (!this.signIn.user && !asked.day && !asked.text.trim()) this.publicCount = rows.length;
      this.namedBoat = null;
      if (looksLikeBoat(asked.text)) void this.lookForBoat(asked.text.trim(), this.latest);
    };
  }

  /** Lists a boat's sessions when the text is its id; most words are none, and that is no error. */
  private async lookForBoat(id: string, read: number): Promise<void> {
    const rows = await readBoatSessions(id).catch(() => []);
    if (read !== this.latest || !rows.length) return;
    this.namedBoat = { id, rows };
    this.onChange();
  }

  /** A session that began meanwhile moves the pages: none is listed twice. */
  private take(rows: ServerRow[], before: ServerRow[]): void {
    const known = new Set(before.map(({ id }) => id));
    this.rows = [...before, ...rows.filter(({ id }) => !known.has(id))];
    this.given += rows.length;
    const isDay = this.asked.day || parseDayToken(this.asked.text ?? '');
    this.more = !isDay && rows.length >= PAGE;
  }
}

/** The service's list for this viewer. */
export async function readSessions(signIn: SignIn, query: ListQuery): Promise<ServerRow[]> {
  const user = await signIn.whoami();
  const isSailor = user && user.role !== 'coach' && user.role !== 'admin';
  const path = isSailor ? '/v1/my/sessions' : '/v1/sessions';
  const token = user ? signIn.token() : '';
  const answer = await ask<{ sessions?: unknown } | null>(path + listQuery(query), { token });
  if (!answer) throw new Error('What came is no list.');
  return recordsIn(answer.sessions);
}

async function readBoatSessions(id: string): Promise<BoatSession[]> {
  const path = `/v1/boats/${encodeURIComponent(id)}/sessions?${OF_BOAT}`;
  const answer = await ask<{ sessions?: ServerRow[] } | null>(path);
  if (!answer) throw new Error('What came is no list.');
  return boatList(answer.sessions);
}
