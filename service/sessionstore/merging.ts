/*
 * Folds one session into another, takes that back, and lists what is folded in or could be.
 * Folding only adds a record to `state.merges`: a session counts as folded while a record with it
 * as source has `undone_ms` null, which is what `mergeOf` looks for. Undoing stamps that record
 * and leaves it in place. Each route first opens the session in its path for an editor, and both
 * writes go through `store.change`.
 */
import { Refusal } from '../http';
import { mayEdit, requireEditor } from '../reader';
import type { Call, Routes } from '../router';
import { type Session, sailorsOf } from '../session/session';
import { mergeOf, type Sessions } from './sessions';

/** Folding sessions into one another, and what there is to fold. */
export function mergeRoutes(sessions: Sessions): Routes {
  // Applies the check of `openForEditor` to a session named in the query, so a merge needs edit
  // rights on both sides.
  const other = async (call: Call, id: string) => {
    const session = await sessions.openAs(id, call.reader, call.now);
    requireEditor(call.reader, session.entry);
    return session;
  };

  return {
    'POST /sessions/:session/merge': async (call) => {
      const source = await sessions.openForEditor(call);
      const into = await other(call, call.query.get('into') ?? '');
      if (source.key === into.key) throw new Refusal(422, 'A session cannot be merged into itself.');
      await sessions.store.change((state) => {
        // Checked inside the change because changes run one after another, so two merges sent
        // together can't both pass. The throw drops the copied state and nothing is written. With
        // A inside B, both A into C and C into A end in 409.
        if (mergeOf(state, source.key) || mergeOf(state, into.key)) {
          throw new Refusal(409, 'One of them is merged into another session already.');
        }
        // What an undone merge left there comes along again.
        state.merges = state.merges.filter((one) => one.source !== source.key || one.into !== into.key);
        state.merges.push({
          source: source.key,
          into: into.key,
          at_ms: call.now,
          by: call.reader.user!.display_name,
          undone_ms: null,
        });
      });
      return { ok: true };
    },

    'POST /sessions/:session/unmerge': async (call) => {
      const { key } = await sessions.openForEditor(call);
      const ok = await sessions.store.change((state) => {
        const merge = mergeOf(state, key);
        if (merge) merge.undone_ms = call.now;
        return merge !== undefined;
      });
      return { ok };
    },

    'GET /sessions/:session/merges': async (call) => {
      const { key } = await sessions.openForEditor(call);
      const inside = sessions.store.kept.merges.filter(({ into, undone_ms }) => into === key && !undone_ms);
      return {
        merges: await Promise.all(
          inside.map(async ({ source, at_ms, by }) => {
            const session = await sessions.at(source, call.now);
            return {
              id: session.entry.id,
              name: session.entry.name,
              boats: sailorsOf(session),
              merged_at: new Date(at_ms).toISOString(),
              how: 'hand',
              by,
              can_unmerge: mayEdit(call.reader, session.entry),
            };
          }),
        ),
      };
    },

    /** The club's phones that sailed at the same time; all sessions here are on the one lake. */
    'GET /sessions/:session/strays': async (call) => {
      const session = await sessions.openForEditor(call);
      // The spans must truly overlap: for a session from 10:00 to 11:00, one from 11:00 to 12:00
      // is no stray, since 11:00 < 11:00 fails. Deleted and folded sessions never get here, as
      // `sessions.all` leaves them out.
      const isStray = ({ entry, key, first, end }: Session) =>
        entry.phones !== undefined &&
        entry.club === session.entry.club &&
        key !== session.key &&
        first < session.end &&
        end > session.first;
      return {
        strays: (await sessions.all(call.now)).filter(isStray).map((stray) => ({
          id: stray.entry.id,
          name: stray.entry.name,
          started_at: new Date(stray.first).toISOString(),
          ended_at: stray.live ? null : new Date(stray.end).toISOString(),
          boats: sailorsOf(stray),
          live: stray.live,
        })),
      };
    },
  };
}
