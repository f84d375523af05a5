/*
 * Changes whole sessions by writing marks to their edits, while the recording stays as it is. Each
 * handler opens the session for an editor before it checks or writes anything.
 */
import { flag, onlyFields } from '../fields';
import { Refusal } from '../http';
import type { Routes } from '../router';
import type { Sessions } from './sessions';

/** Stopping, deleting, restoring and hiding whole sessions. */
export function manageRoutes(sessions: Sessions): Routes {
  return {
    'POST /session/:session/stop': async (call) => {
      const session = await sessions.openForEditor(call);
      // Stopping twice is no error, but the second call leaves the first end in place.
      if (session.live) await sessions.write(session, { stopped_ms: call.now });
      return { ok: true };
    },

    'DELETE /sessions/:session': async (call) => {
      const session = await sessions.openForEditor(call);
      const restores = call.query.get('restore') === '1';
      if (restores && call.reader.user!.role !== 'admin')
        throw new Refusal(403, 'Only an admin can do that.');
      if (session.live) throw new Refusal(409, 'It is on the water still: stop it first.');
      // Deletion is a moment that is noted, and null takes it back. A live session never gets this
      // far, even to be restored.
      await sessions.write(session, { deleted_ms: restores ? null : call.now });
      return { ok: true };
    },

    'POST /sessions/:session/list-visibility': async (call) => {
      const session = await sessions.openForEditor(call);
      const body = await call.body();
      onlyFields(body, ['hidden']);
      const hidden = flag(body, 'hidden');
      await sessions.write(session, { hidden });
      return { hidden };
    },
  };
}
