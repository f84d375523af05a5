import type { ServerRow } from '../../answers';
import { ask } from '../../service';
import type { SignedInUser, SignIn } from '../../signin';
import type { SessionGroups, SessionRow } from '../rows';
import { SessionActions } from './actions';
import type { ChosenSession, EditorHost } from './host';
import { ActionLine, type Place } from './line';
import { isNear, mergeable, mergeWarn, type SessionSpan, spanOf } from './near';
import { type Offer, offersFor } from './offers';
import {
  type LiveRow,
  type MergedRow,
  otherLive,
  readLive,
  readMerges,
  readStrays,
  type StrayRow,
} from './surroundings';

/** What the editor needs of the list that it stands in. */
export interface EditedList {
  /** Everything read of it so far. */
  groups(): SessionGroups;
  read(): void;
  draw(): void;
  /** An editor hid a session from the lists, or brought it back. */
  markHidden(id: string, hidden: boolean): void;
}

/** What signed-in people can do to sessions from a list of them. The service has the last word on each. */
export class SessionEditor {
  readonly actions: SessionActions;
  /** The one line of actions that is open. */
  line: ActionLine | null = null;
  strays: StrayRow[] = [];
  merges: MergedRow[] = [];
  private live: LiveRow[] = [];
  private readonly dismissed = new Set<string>();
  private club = '';
  private latestLook = 0;
  private readonly spans = new Map<string, Promise<SessionSpan | null>>();

  constructor(
    private readonly signIn: SignIn,
    readonly host: EditorHost,
    readonly list: EditedList,
  ) {
    this.actions = new SessionActions(signIn, host, () => list.read());
  }

  get user(): SignedInUser | null {
    return this.signIn.user ?? null;
  }

  /** Other sessions may come into the one on show. */
  get canMerge(): boolean {
    const role = this.user?.role;
    return (role === 'coach' || role === 'admin') && this.host.mayEdit();
  }

  /** The session on show, as one side of a merge. */
  shown(): ChosenSession & { end: number; club: string } {
    const shown = this.host.shown();
    // A search may leave its row out of the list: the club is still the one read before.
    this.club = this.rowOf(shown.id)?.club || this.club;
    return { ...shown, club: this.club };
  }

  /** Sessions that may belong to the one on show. */
  candidates({ live, past, empty }: SessionGroups): SessionRow[] {
    const shown = this.shown();
    return [...live, ...past, ...empty].filter(
      (row) => mergeable(row, shown, this.user) && isNear(row, shown),
    );
  }

  /** Another session that is on the water while this one is. */
  get otherLive(): LiveRow | null {
    const { id, live } = this.host.shown();
    return this.canMerge && live ? otherLive(this.live, id, this.dismissed) : null;
  }

  dismiss(id: string): void {
    this.dismissed.add(id);
    if (this.line?.place === 'live') this.line = null;
    this.list.draw();
  }

  /** What is near the session on show, and in it. */
  async readAround(): Promise<void> {
    const { id, club, live } = { ...this.host.shown(), ...this.shown() };
    if (!this.canMerge) return;
    const token = this.signIn.token();
    const ofClub = club || this.user?.club_code;
    const look = ++this.latestLook;
    const found = await Promise.all([
      readStrays(id, token),
      readMerges(id, token),
      live && ofClub ? readLive(ofClub) : [],
    ]);
    // A newer look is under way: this one may still offer what was merged since it began.
    if (look !== this.latestLook) return;
    [this.strays, this.merges, this.live] = found;
    this.list.draw();
  }

  /** Opens the line of a session at one place of the list, or closes it. */
  toggle(session: ChosenSession, place: Place): void {
    const isOpen = this.isOpen(session.id, place);
    this.line = isOpen ? null : new ActionLine(this, session, place, this.offers(session, place));
    this.list.draw();
    this.line?.reveal();
  }

  isOpen(id: string, place: Place): boolean {
    return this.line?.session.id === id && this.line.place === place;
  }

  /** Closes a line that has done its work, unless another one is open by now. */
  close(line: ActionLine): void {
    if (this.line !== line) return;
    this.line = null;
    this.list.draw();
  }

  /** `sending` of the session on show comes from its tracks, of another one from the club's list. */
  stop(session: ChosenSession): Promise<boolean> {
    const isShown = session.id === this.host.shown().id;
    const sending =
      (isShown ? this.host.sendingNow() : null) ??
      this.live.find(({ id }) => id === session.id)?.boats ??
      null;
    return this.actions.stop(session, sending);
  }

  /** Marks the row in the list as it stands: read again, the list would lose its older pages. */
  async setHidden(session: ChosenSession, hidden: boolean): Promise<boolean> {
    const isDone = await this.actions.setHidden(session, hidden);
    if (isDone) this.list.markHidden(session.id, hidden);
    return isDone;
  }

  async mayEdit({ id }: ChosenSession): Promise<boolean> {
    const path = `/v1/sessions/${encodeURIComponent(id)}/access`;
    const access = await ask<{ can_edit?: unknown } | null>(path, { token: this.signIn.token() });
    return access?.can_edit === true;
  }

  /** What speaks against merging a session with the one on show. */
  async warnings(session: ChosenSession): Promise<string[]> {
    const row = this.rowOf(session.id);
    const shown = this.shown();
    const [a, b] = await Promise.all([
      this.span(session.id, session.start, row?.end ?? null),
      this.span(shown.id, shown.start, shown.end),
    ]);
    return mergeWarn(a, b);
  }

  private offers({ id }: ChosenSession, place: Place): Offer[] {
    const row = this.rowOf(id);
    if (place !== 'row' || !row) return ['merge'];
    const shown = this.shown();
    return offersFor(row, {
      isShown: id === shown.id,
      isLive: this.host.shown().live,
      canMerge: this.canMerge && mergeable(row, shown, this.user),
    });
  }

  /** Read once; where it cannot be read, the list's own times have to do. */
  private async span(id: string, t0: number | null, t1: number | null): Promise<SessionSpan> {
    const path = `/v1/sessions/${encodeURIComponent(id)}/bounds`;
    const read =
      this.spans.get(id) ??
      ask<ServerRow | null>(path, { token: this.signIn.token() }).then(
        (bounds) => bounds && spanOf(bounds),
        () => null,
      );
    this.spans.set(id, read);
    return (await read) ?? { t0, t1, lat: null, lon: null };
  }

  private rowOf(id: string): SessionRow | undefined {
    return Object.values(this.list.groups())
      .flat()
      .find((row: SessionRow) => row.id === id);
  }
}
