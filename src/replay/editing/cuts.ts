/*
 * Sets, moves and takes back the moments at which sailing starts and ends, for the whole session
 * or for one boat. A new cut is checked against those in force, confirmed by the viewer, written
 * in a shared turn and then read back into the page; a reset takes the same way with null as its
 * moment, but without the check. Start and end share this path and differ only in their table
 * entry. Starts are offered only as long as the service is taken to know them.
 */
import type { Say } from '#account/change';
import {
  cutBody,
  cutConfirm,
  cutGuard,
  cutOf,
  resetConfirm,
  sessionCutOf,
  sessionStartOf,
  startBody,
  startConfirm,
  startOf,
  startResetConfirm,
  startUnsupported,
} from '#session/cuts';
import { t } from '#texts/lang';
import { timeText } from '#texts/timetext';
import { confirmBox } from '../chrome/popups';
import { toast } from '../chrome/toast';
import type { ReplayPage } from '../page';
import { rereadAfterCut } from './aftercut';
import { type Held, mayNot, type Sent, send } from './send';
import { sendBoat } from './sendboat';
import type { Turns } from './turns';
import type { Cuts } from './types';
import { sayUnseen } from './unseen';

type Kind = 'start' | 'end';
/** A boat's cut must fit the session's: one at a time, whoever it is for. */
const TURN = 'cuts';
const REASON_MS = 5000;
const FAILED_MS = 4500;
const SAVED_MS = 4000;
const RESET_MS = 3000;

/** What differs between the two cuts. */
const KINDS = {
  end: {
    path: '/sail-end',
    body: cutBody,
    ofBoat: (row: Held) => cutOf(row).own,
    ofSession: (bounds: Held) => sessionCutOf(bounds).own,
    confirm: cutConfirm,
    // The two texts name their option differently; the wrappers let `reset` call both alike.
    confirmReset: (time: string, who: string | null, sessionCut: string | null) =>
      resetConfirm(time, who, { sessionCut }),
    saved: (time: string, who: string | null) =>
      who
        ? t('{who}: sailing ends at {time}', { who, time })
        : t('All boats: sailing ends at {time}', { time }),
  },
  start: {
    path: '/sail-start',
    body: startBody,
    // A row without a start gives undefined, which equals neither a moment nor the null of a
    // reset, so `write` does not take it for a saved change.
    ofBoat: (row: Held) => startOf(row)?.own,
    ofSession: (bounds: Held) => sessionStartOf(bounds).own,
    confirm: startConfirm,
    confirmReset: (time: string, who: string | null, sessionStart: string | null) =>
      startResetConfirm(time, who, { sessionStart }),
    saved: (time: string, who: string | null) =>
      who
        ? t('{who}: sailing starts at {time}', { who, time })
        : t('All boats: sailing starts at {time}', { time }),
  },
} as const;

/** Cuts of the session, or of the boat whose id is given, at the playhead. */
export class SailCuts implements Cuts {
  /**
   * Goes from true to false only, in `dropStart`.
   */
  private isStartKnown: boolean;
  /**
   * Number of the newest reread; an older one compares its own with it to learn that it is
   * outdated.
   */
  private latestReading = 0;

  constructor(
    private readonly page: ReplayPage,
    private readonly turns: Turns,
  ) {
    this.isStartKnown = page.roster.startSupported;
  }

  at(): number {
    // Taken from the body that would be sent, so that the check, the question and the write agree
    // on the moment.
    return cutBody(this.page.clock.t).sail_end_ms!;
  }

  format(ms: number): string {
    return timeText(ms, { sec: true });
  }

  guard(kind: Kind, id?: string): string | null {
    const inForce = { start: this.cut('start', id)?.eff, end: this.cut('end', id)?.eff };
    return cutGuard(kind, this.at(), inForce, this.format);
  }

  canStart(): boolean {
    return this.isStartKnown;
  }

  notches(): number[] {
    const { editing, my } = this.page;
    if (!editing?.rights) return [];
    const kinds: Kind[] = this.isStartKnown ? ['end', 'start'] : ['end'];
    const owns = kinds.flatMap((kind) => [this.cut(kind)?.own, this.cut(kind, my.id)?.own]);
    // Drops null and undefined alike, but keeps a moment of 0.
    return owns.filter((own) => own != null);
  }

  endHere(id?: string): Promise<void> {
    return this.cutHere('end', id);
  }

  startHere(id?: string): Promise<void> {
    return this.cutHere('start', id);
  }

  resetEnd(id?: string): Promise<void> {
    return this.reset('end', id);
  }

  resetStart(id?: string): Promise<void> {
    return this.reset('start', id);
  }

  private async cutHere(kind: Kind, id?: string): Promise<void> {
    // Fixed before the question, since the clock may run on while the box is open: asked at
    // 12:00:05 and confirmed at 12:00:20, the cut is still 12:00:05.
    const at = this.at();
    const time = this.format(at);
    const reason = this.guard(kind, id);
    if (reason) {
      toast(reason, REASON_MS);
      return;
    }
    const who = this.nameOf(id);
    const { confirm, saved } = KINDS[kind];
    if (await confirmBox(confirm(time, who))) await this.save(kind, id, at, saved(time, who), SAVED_MS);
  }

  private async reset(kind: Kind, id?: string): Promise<void> {
    const own = this.cut(kind, id)?.own ?? null;
    // Without a cut of its own there is nothing to take back, so no question is asked.
    if (own === null) return;
    // For a boat, the session's cut is named in the question; a reset of the session itself has
    // none to name.
    const follows = id === undefined ? null : (this.cut(kind)?.own ?? null);
    const text = KINDS[kind].confirmReset(
      this.format(own),
      this.nameOf(id),
      follows === null ? null : this.format(follows),
    );
    if (await confirmBox(text)) {
      await this.save(kind, id, null, t('The hidden part shows again'), RESET_MS);
    }
  }

  private async save(
    kind: Kind,
    id: string | undefined,
    at: number | null,
    saved: string,
    ms: number,
  ): Promise<void> {
    // The turn covers the write alone, so another cut can be written while this one is still being
    // reread.
    const sent = await this.turns.take(TURN, (say) => this.write(kind, id, at, say));
    if (!sent.ok) {
      this.sayFailed(kind, sent);
      return;
    }
    toast(saved, ms);
    // Two quick saves get 1 and 2: if reading 1 fails once 2 has begun, it says nothing.
    const reading = ++this.latestReading;
    const isLatest = () => reading === this.latestReading;
    await rereadAfterCut(this.page, isLatest).catch(() => isLatest() && sayUnseen());
    // The service accepted a start cut, but its list of boats shows that it knows none.
    if (kind === 'start' && !this.page.roster.startSupported) this.dropStart();
  }

  private write(kind: Kind, id: string | undefined, at: number | null, say: Say): Promise<Sent> {
    const { path, body, ofBoat, ofSession } = KINDS[kind];
    const { api } = this.page;
    if (id === undefined) {
      // Reads past the cache and accepts only a value equal to the one sent; for a reset both are
      // null.
      const look = async () => {
        const bounds = await api.json<Held>('/bounds', { cache: false });
        return ofSession(bounds) === at ? bounds : null;
      };
      return send(this.page, { method: 'PUT', path, body: body(at), look, say });
    }
    return sendBoat(this.page, id, body(at), (row) => ofBoat(row) === at, say);
  }

  private sayFailed(kind: Kind, sent: Sent): void {
    const { status, detail } = sent;
    // A start refused with 422 shows the service's own reason; an end refused so gets the general
    // text with its number.
    if (kind === 'start' && startUnsupported(status, detail)) this.dropStart();
    else if (kind === 'start' && status === 422 && detail) toast(detail, REASON_MS);
    else toast(failure(sent), FAILED_MS);
  }

  /** Offers no start cuts any more, until the page is loaded again. */
  private dropStart(): void {
    // Both a refused write and a reread can lead here, but the viewer is told once.
    if (!this.isStartKnown) return;
    this.isStartKnown = false;
    toast(t('Start sailing here is not available yet'), FAILED_MS);
    // Comes after the flag is cleared, so whoever asks `canStart` on this news gets false.
    this.page.components.tell('rightsChanged');
  }

  private cut(kind: Kind, id?: string): { own: number | null; eff: number | null } | null | undefined {
    const { meta, fleet } = this.page;
    // Only undefined means the session; a boat that the fleet lacks gives undefined.
    if (id === undefined) return kind === 'end' ? meta.cut : meta.startCut;
    const info = fleet.get(id)?.info;
    return kind === 'end' ? info?.cut : info?.start;
  }

  private nameOf(id?: string): string | null {
    // Null stands for all boats; a boat that the fleet lacks goes by its id.
    return id === undefined ? null : (this.page.fleet.get(id)?.info.name ?? id);
  }
}

function failure(sent: Sent): string {
  const { status } = sent;
  if (mayNot(sent)) return t('Not saved — you may not edit this session');
  // `send` reports 0 for errors other than the service's own, which gives the second text; 500
  // gives the first.
  return status ? t('Not saved ({status})', { status }) : t('No connection — nothing was changed.');
}
