import { finiteNumber } from '#base/numbers';
import { isRunning } from '#session/live/rules';
import { t } from '#texts/lang';
import { recordsIn, type ServerRow, textOf } from '../../answers';
import { type Change, change, type Held, type Say } from '../../change';
import { ask, ServiceError, statusOf } from '../../service';
import type { SignIn } from '../../signin';
import { readSessions } from '../reader';
import { forgetSession } from '../recent';
import { dateText } from '../times';
import type { ChosenSession, EditorHost } from './host';
import { DELETE_KEEP_DAYS, deleteText, manageError, mergeError, stopText } from './words';

/** For how long the page says what came of it, ms. */
const SAID = { failure: 5000, done: 5000, deleted: 6000, undone: 7000, undoable: 10_000, doubt: 10_000 };
/** The question before a deletion waits so long for the numbers of boats, photos and videos, ms. */
const FIGURES_MS = 4000;
const DAY_MS = 86_400_000;
/** Boats that were taken off the roster. */
const GONE = ['removed', 'purged'];

type Pair = [source: ChosenSession, target: ChosenSession];

/** What an editor does to whole sessions. Each says by itself what came of it. */
export class SessionActions {
  constructor(
    private readonly signIn: SignIn,
    private readonly host: EditorHost,
    /** Reads the lists again. */
    private readonly reread: () => void,
  ) {}

  /** `sending`: boats whose phones send right now; null when nobody knows. */
  async stop(session: ChosenSession, sending: number | null): Promise<boolean> {
    const { host } = this;
    if (!(await host.confirm(stopText(session, sending)))) return false;
    const path = `/v1/session/${encodeURIComponent(session.id)}/stop`;
    try {
      await this.change(path, 'POST', async () => {
        const now = await ask<Held>(`${pathOf(session)}/status`, this.signed());
        return isRunning(textOf(now.status)) ? null : now;
      });
    } catch (error) {
      host.toast(manageError(statusOf(error), 'stop'), SAID.failure);
      return false;
    }
    host.toast(t('{name} stopped — the debrief is being prepared', { name: nameOf(session) }), SAID.done);
    if (this.isShown(session)) host.stopped();
    this.reread();
    return true;
  }

  async delete(session: ChosenSession): Promise<boolean> {
    const { host } = this;
    if (!(await host.confirm(await this.deleteQuestion(session)))) return false;
    try {
      await this.change(pathOf(session), 'DELETE', async () => ((await this.listed(session)) ? null : {}));
    } catch (error) {
      host.toast(manageError(statusOf(error), 'delete'), SAID.failure);
      return false;
    }
    forgetSession(session.id);
    const byAdmin = this.signIn.user?.role === 'admin';
    if (this.isShown(session)) {
      host.deleted(session, byAdmin);
      return true;
    }
    const name = nameOf(session);
    if (byAdmin) {
      const undo = { label: t('Undo'), run: () => void this.restore(session) };
      host.toast(t('{name} deleted', { name }), SAID.undoable, undo);
    } else host.toast(deletedText(session, false), SAID.deleted);
    this.reread();
    return true;
  }

  /** Nothing is deleted: it only leaves the lists, or comes back. */
  async setHidden(session: ChosenSession, hidden: boolean): Promise<boolean> {
    const { host } = this;
    try {
      const look = async () => {
        const row = await this.listed(session);
        return row && !!row.hidden === hidden ? row : null;
      };
      await this.change(`${pathOf(session)}/list-visibility`, 'POST', look, { body: { hidden } });
    } catch (error) {
      const words =
        statusOf(error) === 403
          ? t('You may not change this session (only its creator, a coach of its club or an admin).')
          : t('Not saved. Try again.');
      host.toast(words, SAID.failure);
      return false;
    }
    const words = hidden
      ? t('Hidden from the list. “Show hidden” brings it back.')
      : t('Shown in the list again.');
    host.toast(words, SAID.done);
    return true;
  }

  /** Fails with the service's refusal. `say` tells the viewer while it is not known whether the merge was done. */
  async merge(source: ChosenSession, target: ChosenSession, say: Say): Promise<void> {
    const path = `${pathOf(source)}/merge?into=${encodeURIComponent(target.id)}`;
    const look = async () => ((await this.isMerged(source, target)) ? {} : null);
    await this.change(path, 'POST', look, { say });
  }

  sayMerged(...[source, target]: Pair): void {
    const words = t('{a} merged into {b}', { a: nameOf(source), b: target.name || t('this session') });
    const undo = { label: t('Undo'), run: () => void this.undoMerge(source, target) };
    this.host.toast(words, SAID.undoable, undo);
  }

  async undoMerge(...[source, target]: Pair): Promise<void> {
    const [a, b] = [source, target].map(({ name }) => name || t('this session'));
    await this.unmerge(
      [source, target],
      t(
        'Undone: {a} is back in the list and its new positions go to it again. The tracks already moved stay in {b}.',
        {
          a,
          b,
        },
      ),
    );
  }

  /** Out of the session on show, where it was merged some time ago. */
  async moveBack(...[source, target]: Pair): Promise<void> {
    await this.unmerge(
      [source, target],
      t('{a} moved back out of {b}. Its new positions go to it again; the tracks already moved stay here.', {
        a: nameOf(source),
        b: target.name || t('this session'),
      }),
    );
  }

  private async unmerge([source, target]: Pair, done: string): Promise<void> {
    try {
      const look = async () => ((await this.isMerged(source, target)) ? null : {});
      await this.change(`${pathOf(source)}/unmerge`, 'POST', look);
      this.host.toast(done, SAID.undone);
    } catch (error) {
      this.host.toast(mergeError(statusOf(error), true), SAID.failure);
    }
    this.reread();
  }

  private async isMerged(...[source, target]: Pair): Promise<boolean> {
    const { merges } = await ask<{ merges: ServerRow[] }>(`${pathOf(target)}/merges`, this.signed());
    return merges.some(({ id }) => id === source.id);
  }

  private async restore(session: ChosenSession): Promise<void> {
    try {
      const look = async () => (await this.listed(session)) ?? null;
      await this.change(`${pathOf(session)}?restore=1`, 'DELETE', look);
      this.host.toast(t('{name} restored', { name: nameOf(session) }));
    } catch (error) {
      this.host.toast(manageError(statusOf(error), 'delete'), SAID.failure);
    }
    this.reread();
  }

  /** Names what would be deleted along with the session; a number that cannot be read is left out. */
  private async deleteQuestion(session: ChosenSession) {
    const read = (what: 'boats' | 'videos') =>
      ask<Record<string, unknown>>(`${pathOf(session)}/${what}`, {
        ...this.signed(),
        timeoutMs: FIGURES_MS,
      }).then(
        (answer) => recordsIn(answer?.[what]),
        () => undefined,
      );
    const [boats, videos] = await Promise.all([read('boats'), read('videos')]);
    const present = boats?.filter(({ state }) => !GONE.includes(String(state))).length;
    return deleteText(
      { name: session.name, boats: session.boats || present },
      {
        date: session.start === null ? '' : dateText(session.start),
        photos: boats?.reduce((sum, { vision_n }) => sum + (finiteNumber(vision_n) ?? 0), 0),
        videos: videos?.filter(({ id, hidden }) => id && !hidden).length,
      },
    );
  }

  /** The session's row in the lists; none for one that was deleted. */
  private async listed({ id, name, start }: ChosenSession): Promise<ServerRow | undefined> {
    // The list for signed-out viewers lacks most sessions: one missing there need not be deleted.
    if (!this.signIn.user) throw new ServiceError(401, '');
    const dayOf = (ms: number) => ({ day: new Date(ms).toISOString().slice(0, 10) });
    // Lists go by when a session was opened, which can be the evening before its boats went out.
    const queries = start === null ? [{ text: name }] : [dayOf(start), dayOf(start - DAY_MS)];
    const lists = await Promise.all(queries.map((query) => readSessions(this.signIn, query)));
    return lists.flat().find((row) => row.id === id && !row.deleted_at);
  }

  private async change(
    path: string,
    method: string,
    look: () => Promise<Held | null>,
    more: Partial<Change> = {},
  ): Promise<void> {
    const say = (text: string) => this.host.toast(text, SAID.doubt);
    try {
      await change(path, { ...this.signed(method), look, say, ...more });
    } catch (error) {
      // Whoever is refused may be signed out by now: then that is the reason, and the page shows it.
      const isRefused = [401, 403].includes(statusOf(error));
      throw isRefused && !(await this.signIn.askAgain()) ? new ServiceError(401, '') : error;
    }
  }

  private isShown({ id }: ChosenSession): boolean {
    return id === this.host.shown().id;
  }

  private signed(method = 'GET') {
    return { method, token: this.signIn.token() };
  }
}

/** What is left to say of a deleted session; an admin can bring it back. */
export function deletedText(session: ChosenSession, byAdmin: boolean): string {
  const name = nameOf(session);
  return byAdmin
    ? t('{name} deleted. You can restore it from the admin console.', { name })
    : t('{name} deleted. An admin can restore it within {days} days.', { name, days: DELETE_KEEP_DAYS });
}

function nameOf({ name }: ChosenSession): string {
  return name || t('session');
}

function pathOf({ id }: ChosenSession): string {
  return `/v1/sessions/${encodeURIComponent(id)}`;
}
