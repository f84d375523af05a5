import { catalog } from '../catalog';
import { Refusal } from '../http';
import { admit, isMember, type Reader, requireEditor } from '../reader';
import type { Recording } from '../recording';
import type { Call } from '../router';
import { findEntry, keyOf, type Session, viewOf } from '../session/session';
import { type Edits, editsOf, type State } from '../state';
import type { Store } from '../store';

/** A deleted session can be brought back for this long. */
const KEPT_MS = 60 * 86_400_000;

/** The sessions as they are kept now: opened for readers, listed, and changed. */
export class Sessions {
  constructor(
    readonly store: Store<State>,
    private readonly sample: () => Promise<Recording>,
  ) {}

  /** Opens the session that a call names for its reader, or refuses. */
  open({ params, reader, now }: Call): Promise<Session> {
    return this.openAs(params.session!, reader, now);
  }

  /** Opens it for whoever may change it. */
  async openForEditor(call: Call): Promise<Session> {
    const session = await this.open(call);
    requireEditor(call.reader, session.entry);
    return session;
  }

  async openAs(id: string, reader: Reader, now: number): Promise<Session> {
    const entry = findEntry(id);
    admit(reader, entry);
    const stock = { sample: await this.sample(), state: this.store.kept, now };
    const session = viewOf(keyOf(entry, stock), stock, ({ reveal_names }) =>
      reader.share ? !reveal_names : reader.client === 'race' && !isMember(reader, entry),
    );
    const { deleted_ms } = session.edits;
    const isGone = deleted_ms !== null && (reader.user?.role !== 'admin' || now - deleted_ms > KEPT_MS);
    if (isGone) throw new Refusal(404, 'There is no such session.');
    return session;
  }

  /** Every session that stands in lists by itself: neither deleted nor merged into another. */
  async all(now: number): Promise<Session[]> {
    const stock = { sample: await this.sample(), state: this.store.kept, now };
    return catalog
      .map((entry) => viewOf(keyOf(entry, stock), stock))
      .filter(({ key, edits }) => edits.deleted_ms === null && !mergeOf(stock.state, key));
  }

  async at(key: string, now: number): Promise<Session> {
    return viewOf(key, { sample: await this.sample(), state: this.store.kept, now });
  }

  write(session: Session, values: Partial<Edits>): Promise<Edits> {
    return this.change(session, (edits) => void Object.assign(edits, values));
  }

  /** Changes what is written on a session, and gives it as it is after that. */
  change(session: Session, edit: (edits: Edits) => void): Promise<Edits> {
    return this.store.change((state) => {
      const edits = editsOf(state, session.key);
      edit(edits);
      state.edits[session.key] = edits;
      return edits;
    });
  }
}

/** The merge that has a session inside another one now. */
export function mergeOf({ merges }: Readonly<State>, key: string) {
  return merges.find(({ source, undone_ms }) => source === key && undone_ms === null);
}
